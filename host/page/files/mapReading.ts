import { post } from '../server'
import { askDialog } from '../shell/dialogs'
import type { OpenedMap } from './servedFiles'

/** Opens a sample or a saved map on the server. */
export const readListed = (folder: string, name: string): Promise<OpenedMap> =>
  withPassword(password => post('/open', { folder, name, password }))

export const readFile = (file: Blob): Promise<OpenedMap> =>
  withPassword(password => post('/upload', file, { 'x-password': encodeURIComponent(password) }))

/** Asks for the password as long as the map needs one. */
async function withPassword(read: (password: string) => Promise<OpenedMap>): Promise<OpenedMap> {
  let password = ''
  for (;;) {
    try {
      return await read(password)
    } catch (error) {
      const { message } = error as Error
      const entered = /password/i.test(message) ? await askDialog(message, '', 'password') : null
      if (entered === null) throw error
      password = entered
    }
  }
}
