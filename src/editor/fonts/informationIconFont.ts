import { uriForData } from '../../toolkit/svg/dataUri'
import { informationIconFontData } from './informationIconFontData'

/** The font of the icons on topics' info buttons. */
export const INFORMATION_ICON_FONT_FAMILY = 'information-icon-font-family'

/** The rule that declares the icon font. It holds the font itself, so that it also works in exported pictures. */
export function getInformationIconFontFace(): string {
  return [
    '@font-face {',
    `  font-family: ${INFORMATION_ICON_FONT_FAMILY};`,
    `  src: url("${uriForData(informationIconFontData)}") format('truetype');`,
    '  font-weight: normal;',
    '  font-style: normal;',
    '}',
  ].join('\n')
}

let installed: HTMLStyleElement | null = null

/** Makes the icon font known to the page. Further calls find it there. */
export function setUpInfoIconFontFace(): void {
  if (installed?.isConnected) return
  installed = document.createElement('style')
  installed.textContent = getInformationIconFontFace()
  document.head.append(installed)
  document.body.style.setProperty('--info-button-font', INFORMATION_ICON_FONT_FAMILY)
}
