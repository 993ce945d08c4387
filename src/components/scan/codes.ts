import { BarcodeDetector, prepareZXingModule, purgeZXingModule, type BarcodeFormat } from 'barcode-detector/ponyfill'
import { missed } from '@/runtime'
import readerFile from 'zxing-wasm/reader/zxing_reader.wasm?url'

/** Kinds of codes by the numbers that callers choose them with. */
const kinds: Record<number, [scanType: string, format: BarcodeFormat]> = {
  0: ['QR_CODE', 'qr_code'],
  1: ['EAN_13', 'ean_13'],
  2: ['EAN_8', 'ean_8'],
  3: ['AZTEC', 'aztec'],
  4: ['DATA_MATRIX', 'data_matrix'],
  5: ['UPC_A', 'upc_a'],
  6: ['UPC_E', 'upc_e'],
  7: ['CODABAR', 'codabar'],
  8: ['CODE_39', 'code_39'],
  9: ['CODE_93', 'code_93'],
  10: ['CODE_128', 'code_128'],
  11: ['CODE_25', 'itf'],
  13: ['PDF_417', 'pdf417'],
  14: ['RSS_14', 'databar'],
  15: ['RSSEXPANDED', 'databar_expanded'],
}

const overrides = { locateFile: () => readerFile }

export interface Code {
  text: string
  scanType: string
}

/** Fetches the reader's program from our own server; resolves with what reads codes of these kinds. */
export const loadReader = async (numbers: number[]) => {
  const wanted = numbers.flatMap((number) => (kinds[number] ? [kinds[number]] : []))
  try {
    await prepareZXingModule({ overrides, fireImmediately: true })
  } catch (error) {
    // It remembers a failed fetch and would never try again.
    purgeZXingModule()
    missed()
    throw error
  }
  const detector = new BarcodeDetector({ formats: wanted.map(([, format]) => format) })
  return async (picture: HTMLVideoElement): Promise<Code | undefined> => {
    const [found] = await detector.detect(picture)
    if (!found) return undefined
    // It may name a variety, such as "databar_omni".
    const [scanType = ''] = wanted.findLast(([, format]) => found.format.startsWith(format)) ?? []
    return { text: found.rawValue, scanType }
  }
}

export type Reader = Awaited<ReturnType<typeof loadReader>>
