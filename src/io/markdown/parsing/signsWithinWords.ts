import type { Nodes } from 'mdast'

/**
 * Whether stars and the like begin and end within words and mark nothing, as in "2*3*4" and "Kund*innen und Freund*innen".
 * Two of them may mark a part of a word: "r**ea**d".
 */
export function areWithinWords({ position }: Nodes, source: string): boolean {
  const { start, end } = position ?? {}
  const written = source.slice(start?.offset, end?.offset)
  const around = source.charAt((start?.offset ?? 0) - 1) + source.charAt(end?.offset ?? source.length)
  // Letters without capitals are left out: Chinese, for example, has no blanks between words.
  return /^[\p{Lu}\p{Ll}\d]{2}$/u.test(around) && (/\d/.test(around) || /\s|^\*[^*]/.test(written))
}
