/** Translates an English text, and fills in its arguments. */
export type L10n = (text: string, ...args: string[]) => string

/** Leaves the text English; the first "$1" becomes the first argument, and so on. */
export const defaultL10n: L10n = (text, ...args) =>
  args.reduce((filled, argument, index) => filled.replace(`$${index + 1}`, () => argument), text)
