/** Turns a built-in English text into the displayed one, and fills placeholders such as "${index}" from the values. */
export type StringTranslator = (text: string, values?: Readonly<Record<string, string | number | null>>) => string

export const identityStringTranslator: StringTranslator = text => text

/** Stands in where no translations are supplied: built-in texts stay as they are. */
export function defaultStringTranslatorFactory(): Promise<StringTranslator> {
  return Promise.resolve(identityStringTranslator)
}
