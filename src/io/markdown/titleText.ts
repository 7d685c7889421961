// A title may hold Markdown, which is read back as such. But it begins no block: that would take other topics along.

/** Each at the start of a line. */
const blockSigns = {
  quote: />/,
  item: /[-+*](\s|$)/,
  heading: /#{1,6}(\s|$)/,
  fence: /`{3}|~{3}/,
  formula: /\${2,}[^$\n]*$/,
  tick: /\[[ xX]\]\s/,
  // Underlining is written as a tag.
  html: /<(?!\/?(u|ins)>)[A-Za-z!?/]/,
  address: /\[[^[\]\n]+\]:/,
  rule: /[-*_][-*_ \t]{2,}$/,
  underline: /=+[ \t]*$/,
  tableRule: /[|:-][|: \t-]*$/,
}
const signs = Object.values(blockSigns).map(({ source }) => source)
const BLOCK_SIGN = new RegExp(`^[ \\t]*(?=${signs.join('|')})`, 'gm')

/** A date or a year, too: only our importer knows these from numbered items. */
const NUMBER_OF_ITEM = /^[ \t]*\d{1,9}(?=[.)](\s|$))/gm

/** A whole fence, as the importer makes a title of one. */
export const isFence = (title: string): boolean => /^```[^`\n]*\n((?!```).*\n)+```$/.test(title)

export const asTextOfItem = (title: string): string => title.replace(BLOCK_SIGN, '$&\\').replace(NUMBER_OF_ITEM, '$&\\')

/** Signs at the end of a heading are no part of it. */
export const asTextOfHeading = (title: string): string => title.replace(/(^|[ \t])(?=#+[ \t]*$)/, '$&\\')
