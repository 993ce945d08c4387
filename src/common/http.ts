export interface RequestOptions {
  custom?: { loading?: boolean }
}

export const http = {
  get<T>(_path: string, _options?: RequestOptions): Promise<T> {
    return Promise.reject(new Error('not connected'))
  },
  post<T>(_path: string, _body?: object, _options?: RequestOptions): Promise<T> {
    return Promise.reject(new Error('not connected'))
  },
}
