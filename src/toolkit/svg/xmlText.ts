/** The text without control characters and others that XML cannot hold. Tab, line ends and U+0085 stay. */
export function withoutControlCharacters(text: string): string {
  return text.replace(/[\p{Cc}\ufffe\uffff]/gu, character => ('\t\n\r\u0085'.includes(character) ? character : ''))
}
