import { uriForData } from '../../toolkit/svg/dataUri'
import type { RenderCommentThread } from './shownThreads'

const bubble =
  '<path d="M10 5h16a9 9 0 0 1 9 9v8a9 9 0 0 1-9 9H4a3 3 0 0 1-3-3V14a9 9 0 0 1 9-9z" fill="#8F4EF3" stroke="#fff" stroke-width="2"/>'
const tick =
  '<path d="M13 18.2105 17.0909 22 23 14" fill="none" stroke="#fff" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/>'
const dot = '<circle cx="34" cy="6" r="5" fill="#F44336" stroke="#fff" stroke-width="2"/>'

/** A speech bubble, with a tick when the thread is resolved and a dot while something in it is unread. */
export function computeCommentViewBackgroundImage({ commentsCount, resolved, unread }: RenderCommentThread): string {
  const signs = commentsCount === 0 ? '' : (resolved ? tick : '') + (unread ? dot : '')
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="32" viewBox="0 0 40 32">${bubble}${signs}</svg>`
  return uriForData(btoa(svg), 'image/svg+xml')
}
