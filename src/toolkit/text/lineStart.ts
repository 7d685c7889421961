import { TextAlignment } from './textEnums'

const letterToTheLeft =
  /(?=[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}\p{Script=Adlam}])\p{L}/u

/** The side at which the lines of a text begin, which its first letter decides. */
export function lineStartOf(text: string): TextAlignment {
  const firstLetter = /\p{L}/u.exec(text)?.[0] ?? ''
  return runsToTheLeft(firstLetter) ? TextAlignment.Right : TextAlignment.Left
}

/** Whether any of the text is written from right to left. */
export function runsToTheLeft(text: string): boolean {
  return letterToTheLeft.test(text)
}
