/** The parts of a text between its blanks, as in lists of colors. */
export function wordsOf(text: string | null | undefined): readonly string[] {
  return text?.split(/\s+/).filter(word => word !== '') ?? []
}
