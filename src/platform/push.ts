import { clientId, socket } from './socket'

/** What the push service hands over; the payload is JSON text, or already read where the system did so. */
export interface PushNotice {
  payload?: unknown
}

export const getClientId = clientId

interface Listeners {
  receive: (notice: PushNotice) => void
  click: (notice: PushNotice) => void
}

let stop: (() => void)[] = []

/** Notices reach this device whether or not somebody is signed in. New listeners take the place of the former. */
export const onPush = (address: string, { receive, click }: Listeners) => {
  stop.forEach((off) => off())
  stop = [socket.on('push-receive', receive), socket.on('push-click', click)]
  socket.open(address)
}
