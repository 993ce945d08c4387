/*
 * Builds an .xlsx workbook in memory from rows of text, without a library. The exported function
 * writes the XML parts as strings, and the zip code packs them uncompressed, one after another,
 * followed by the directory that tells where each begins. Offsets are counted in bytes while
 * packing, so whatever changes an entry's length has to go through the same count.
 */
import { crc32 } from 'node:zlib'
import { table } from '@/runtime/table'

/**
 * Makes both records of one file: the one before its data, and the one for the directory, which
 * repeats the common fields and adds the offset.
 */
const entry = (name: string, content: string, offset: number) => {
  const [path, data] = [Buffer.from(name), Buffer.from(content)]
  // Version, flags (names are UTF-8), stored as it is, no date, then sum, sizes and the name's length.
  const common = Buffer.alloc(26)
  common.writeUInt16LE(20, 0)
  common.writeUInt16LE(0x800, 2)
  // Month 1 and day 1 of the format's first year, 1980; a zero would name no valid day.
  common.writeUInt16LE(0x21, 8)
  common.writeUInt32LE(crc32(data), 10)
  // Packed and unpacked size are equal, since nothing is compressed.
  common.writeUInt32LE(data.length, 14)
  common.writeUInt32LE(data.length, 18)
  common.writeUInt16LE(path.length, 22)
  const place = Buffer.alloc(14)
  place.writeUInt32LE(offset, 10)
  return {
    file: Buffer.concat([Buffer.from('PK\x03\x04'), common, path, data]),
    listed: Buffer.concat([Buffer.from('PK\x01\x02\x14\x00'), common, place, path]),
  }
}

const zip = (files: Record<string, string>) => {
  let length = 0
  // Needs the order of the files: a 1-byte name with 5 bytes of data takes 4 + 26 + 1 + 5 = 36
  // bytes, so the next entry starts at 36.
  const entries = Object.entries(files).map(([name, content]) => {
    const made = entry(name, content, length)
    length += made.file.length
    return made
  })
  const listed = Buffer.concat(entries.map((each) => each.listed))
  const end = Buffer.alloc(22)
  end.write('PK\x05\x06')
  // The count stands twice, for this disk and for the whole archive, which are the same here.
  end.writeUInt16LE(entries.length, 8)
  end.writeUInt16LE(entries.length, 10)
  end.writeUInt32LE(listed.length, 12)
  // By now length covers all the files, which is just where the directory begins.
  end.writeUInt32LE(length, 16)
  return Buffer.concat([...entries.map(({ file }) => file), listed, end])
}

const escapes = table<string>({ '&': '&amp;', '<': '&lt;', '>': '&gt;' })
// XML knows no such characters, not even escaped.
const escaped = (text: string) => text.replace(/[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g, '').replace(/[&<>]/g, (sign) => escapes[sign]!)

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
const schemas = 'http://schemas.openxmlformats.org'
/**
 * The id can be fixed because each relationships part holds one entry; the workbook's sheet refers
 * to it as r1.
 */
const relation = (type: string, target: string) =>
  `${head}<Relationships xmlns="${schemas}/package/2006/relationships"><Relationship Id="r1" Type="${schemas}/officeDocument/2006/relationships/${type}" Target="${target}"/></Relationships>`

/** A workbook with one sheet. Every cell is text: nothing that somebody wrote is reckoned, and long numbers keep their digits. */
export const spreadsheet = (rows: string[][]) => {
  // Without xml:space, spaces at either end of a text could be lost.
  const cell = (text: string) => `<c t="inlineStr"><is><t xml:space="preserve">${escaped(text)}</t></is></c>`
  const kind = 'application/vnd.openxmlformats-officedocument.spreadsheetml'
  return zip({
    '[Content_Types].xml': `${head}<Types xmlns="${schemas}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/book.xml" ContentType="${kind}.sheet.main+xml"/><Override PartName="/sheet.xml" ContentType="${kind}.worksheet+xml"/></Types>`,
    '_rels/.rels': relation('officeDocument', 'book.xml'),
    'book.xml': `${head}<workbook xmlns="${schemas}/spreadsheetml/2006/main" xmlns:r="${schemas}/officeDocument/2006/relationships"><sheets><sheet name="表单" sheetId="1" r:id="r1"/></sheets></workbook>`,
    '_rels/book.xml.rels': relation('worksheet', 'sheet.xml'),
    'sheet.xml': `${head}<worksheet xmlns="${schemas}/spreadsheetml/2006/main"><sheetData>${rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('')}</sheetData></worksheet>`,
  })
}
