import { nextTick } from '../../toolkit/async/runners'
import { encodeBase64 } from '../../toolkit/bridge/resources'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import type { DocumentLoader } from '../loading/documentLoader'
import { importMarkdown } from './markdownImport'

/**
 * An import has its place in the order of loads from the moment its command arrives. Nothing is heard of one that a
 * newer load has overtaken.
 */
export function makeImportCommands(
  loader: DocumentLoader,
  send: SendEvent,
): Pick<CommandHandlers, 'ImportKorva8' | 'ImportMarkdown'> {
  return {
    async ImportKorva8({ url, password }) {
      const { initCrumb, isOvertaken } = loader.reserve()
      try {
        const { importKorva, unpackImportedMap } = await import('../../io/legacy/importKorva')
        const file = new Uint8Array(await (await fetch(url)).arrayBuffer())
        const archive = await importKorva(file, typeof password === 'string' ? { password } : undefined)
        if (isOvertaken()) return
        const { content, metadata, resources } = unpackImportedMap(archive)
        for (const { name, bytes } of resources) {
          send('WriteKorva8Resource', { base64: encodeBase64(bytes), name })
          // Each may be a large picture, and there may be many.
          await new Promise<void>(nextTick)
          if (isOvertaken()) return
        }
        await initCrumb({ content, metadata, isCreating: true, isEditable: true })
      } catch (error) {
        if (error instanceof Error) console.log(error.stack)
        const reason = error instanceof Error ? `, err: ${error.name}, msg: ${error.message}` : ''
        console.error(`failed import korva 8, url: ${url}${reason}`)
        if (!isOvertaken()) send('OnImportKorva8Failed', {})
      }
    },

    ImportMarkdown({ markdown, themes = null }) {
      const { initCrumb, isOvertaken } = loader.reserve()
      const show: typeof initCrumb = async request => !isOvertaken() && initCrumb({ ...request, isEditable: true })
      importMarkdown(markdown, show, themes).catch(error => {
        console.error('Failed to import markdown content.', error)
        // The host hears of it as of any document that cannot be read.
        const prepare = () => Promise.reject(error)
        return show({ content: '', prepare, isCreating: false })
      })
    },
  }
}
