/**
 * The text of a file that doesn't name its encoding. Old Windows programs write letters that are no UTF-8; a file that has
 * some that are is damaged UTF-8.
 */
export function textOfFile(bytes: Uint8Array): string {
  const [first, second] = bytes
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  const text = new TextDecoder().decode(bytes)
  const hasOnlyUnreadableLetters = text.includes('\ufffd') && !/[\u0080-\ufffc]/.test(text)
  return hasOnlyUnreadableLetters ? new TextDecoder('windows-1252').decode(bytes) : text
}
