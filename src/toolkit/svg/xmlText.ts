/** The text without control characters, which XML cannot hold. Tab, line ends and U+0085 stay. */
export function withoutControlCharacters(text: string): string {
  return text.replace(/\p{Cc}/gu, character => ('\t\n\r\u0085'.includes(character) ? character : ''))
}
