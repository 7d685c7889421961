// Office programs copy no list elements, but paragraphs with a sign.

/** The bullet or number before the text of an item, with blanks up to the text. */
export const OfficeListSign = '[style*="mso-list:Ignore"], [style*="mso-special-format:"]'

/** From 1 on; null for what is no item. Word names the level, and in slides it is told by the indentation alone. */
export function officeListLevelOf(paragraph: Element): number | null {
  if (!paragraph.querySelector(OfficeListSign)) return null
  const style = paragraph.getAttribute('style') ?? ''
  const [, level] = /mso-list:\s*l\d+ level(\d)/.exec(style) ?? []
  const [, indentation] = /margin-left(?:-alt)?:\s*(\d*\.?\d+)/.exec(style) ?? []
  return Number(level ?? 1 + Number(indentation ?? 0))
}

/** A bullet may be the letter "o". */
export function isNumberedOfficeItem(paragraph: Element): boolean {
  return /\d|\w[.)]/.test(paragraph.querySelector(OfficeListSign)?.textContent ?? '')
}
