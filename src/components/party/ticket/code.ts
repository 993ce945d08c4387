import { at, code } from '@/components/poster/draw'
import { drawJpeg } from '@/platform/images'

const size = 160
const density = 3

/** What the scanner reads of a ticket, or of a session where its guests let themselves in. */
export const codeText = (id: { sessionId: string } | { ticketId: string }) => JSON.stringify({ ...id, App: 'Velmora' })

/** Gives the path of the code's picture. */
export const drawCode = (text: string) =>
  drawJpeg(size * density, size * density, 92, (pen) => {
    pen.scale(density, density)
    code(at(0, 0), text, size).paint(pen, 0, 0)
  })
