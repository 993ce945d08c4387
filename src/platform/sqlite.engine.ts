import type { Database } from '@sqlite.org/sqlite-wasm'

export type SqlValue = string | number | null
export type Row = Record<string, SqlValue>

export interface Statement {
  sql: string
  values?: SqlValue[]
}

/** Statements for one database file, all or none of them; without statements the file is closed. */
export interface Work {
  path: string
  statements?: Statement[]
}

/** Opens files as they are asked for, so that a tab which takes over need not know what was open. */
export const createEngine = (open: (path: string) => Promise<Database>) => {
  const files = new Map<string, Database>()

  const close = (path: string) => {
    files.get(path)?.close()
    files.delete(path)
    return []
  }

  /** Answers the rows of the last statement. */
  return async ({ path, statements }: Work): Promise<Row[]> => {
    if (!statements) return close(path)
    const file = files.get(path) ?? (await open(path))
    files.set(path, file)
    return file.transaction('IMMEDIATE', () => {
      let rows: Row[] = []
      for (const { sql, values } of statements) {
        // Fields that a record leaves out arrive as undefined.
        const bind = values?.length ? values.map((value) => value ?? null) : undefined
        rows = file.exec({ sql, bind, rowMode: 'object', returnValue: 'resultRows' }) as Row[]
      }
      return rows
    })
  }
}
