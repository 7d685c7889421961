import { TextAlignment } from './textEnums'

const firstLetterRunsToTheLeft =
  /^\P{L}*(?=[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}\p{Script=Adlam}])\p{L}/u

/** The side at which the lines of a text begin, which its first letter decides. */
export function lineStartOf(text: string): TextAlignment {
  return firstLetterRunsToTheLeft.test(text) ? TextAlignment.Right : TextAlignment.Left
}
