// Icons have no colour of their own: they take the fill of their box.

function icon(path: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="48" height="48" viewBox="0 0 48 48"><path fill-rule="evenodd" d="${path}"/></svg>`
}

/** A framed landscape: stands for a topic that is only a picture. */
export const imagePlaceholderSvg = icon(
  'M9 6h30a7 7 0 0 1 7 7v22a7 7 0 0 1-7 7H9a7 7 0 0 1-7-7V13a7 7 0 0 1 7-7z' +
    'M9 9.5a3.5 3.5 0 0 0-3.5 3.5v19l9.3-9.3a2.4 2.4 0 0 1 3.4 0l9.3 9.3 4.3-4.3a2.4 2.4 0 0 1 3.4 0l7.3 7.3V13a3.5 3.5 0 0 0-3.5-3.5z' +
    'M33 14a4 4 0 1 0 0 8a4 4 0 1 0 0-8z',
)

/** An arrow in a disc. */
const LINK_SVG = icon(
  'M24 8a17 17 0 1 0 0 34a17 17 0 1 0 0-34z' +
    'M19.5 18h10a1.5 1.5 0 0 1 1.5 1.5v10a1.5 1.5 0 0 1-3 0v-6.4l-8.4 8.4a1.5 1.5 0 0 1-2.1-2.1l8.4-8.4h-6.4a1.5 1.5 0 0 1 0-3z',
)

/** A sheet of paper with a folded corner. */
const FILE_SVG = icon(
  'M15 8h11v10a3 3 0 0 0 3 3h9v17a4 4 0 0 1-4 4H15a4 4 0 0 1-4-4V12a4 4 0 0 1 4-4zM29 8.5l8.5 9.5H29z',
)

export function hyperlinkIconSvg(type: string): string {
  return type === 'file' ? FILE_SVG : LINK_SVG
}
