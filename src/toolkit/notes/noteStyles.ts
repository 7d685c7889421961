/** The CSS properties that a note may set. None of them fetches anything. */
export const NOTE_STYLE_PROPERTIES: readonly string[] = [
  'font-weight',
  'font-family',
  'font-style',
  'font-size',
  'color',
  'text-align',
  'text-bullet',
  'text-transform',
  'text-decoration',
  'background-color',
  'margin-left',
  'margin-right',
  'margin-top',
  'margin-bottom',
]

/** The element around a link that was made by typing its address, and the name of that text attribute. */
export const AutolinkFlag = 'korva-autolink'
