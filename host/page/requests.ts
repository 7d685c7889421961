/*
 * Registers what the host answers when the framed editor asks for a picture's size, a picture's
 * data or a password. A handler that throws makes its request fail.
 */
import { addressOfPicture } from '../../src/document/archive/entryPaths'
import { readBlobAsDataURL } from '../../src/toolkit/bridge/rasterising'
import type { Host } from './host'
import { askDialog } from './shell/dialogs'

/** Answers the four things that the editor page asks for. */
export function answerRequests({ editor }: Host): void {
  editor.answer('MeasureImage', async ({ src }) => {
    const image = editor.frame.contentDocument!.createElement('img')
    image.src = addressOfPicture(src)
    await image.decode()
    return { width: image.naturalWidth, height: image.naturalHeight }
  })
  editor.answer('LoadImage', async ({ src }) => {
    const response = await fetch(`/${src}`)
    // `fetch` also fulfils for a status such as 404; without this check the error page would be
    // handed over as the picture.
    if (!response.ok) throw new Error(response.statusText)
    return { dataUrl: await readBlobAsDataURL(await response.blob()) }
  })
  editor.answer('FlushRootTitle', async () => null)
  editor.answer('RequestFilePassword', async ({ incorrect }) => {
    const password = await askDialog(incorrect ? 'Wrong password. Try again:' : 'Password', '', 'password')
    // Null means cancelled, whereas an empty text is passed on as the password.
    if (password === null) throw new Error('Cancelled')
    return { password }
  })
}
