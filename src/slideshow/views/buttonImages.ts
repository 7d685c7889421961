/*
 * Builds button images as data URIs of SVG markup. The exported functions choose a glyph and its
 * colors, and buttonImage lays the glyph over a disc and encodes the whole. Nothing is cached, so
 * each call encodes anew.
 */
import { encodeBase64 } from '../../toolkit/bridge/resources'
import { uriForData } from '../../toolkit/svg/dataUri'

// All buttons are a glyph on a translucent disc, drawn in a square of 40.

const INK = '#27292A'
const PAPER = '#DFDFDF'

export function zoomButtonImage(): string {
  // The second arrow is the first one turned about the centre at 20, 20: its start at 17.5, 27.5
  // mirrors 22.5, 12.5.
  const arrows = 'M22.5 12.5h5v5M27.5 12.5l-5.5 5.5M17.5 27.5h-5v-5M12.5 27.5l5.5-5.5'
  return buttonImage(PAPER, 0.8, strokeGlyph(arrows, INK, 0.8))
}

export function playButtonImage(): string {
  // The stroke has the color of the fill, so it rounds the corners and widens the triangle by
  // 1.25, half its width.
  const triangle = `<path d="M16.5 13.5v13l11-6.5z" fill="${INK}" stroke="${INK}" stroke-width="2.5" stroke-linejoin="round"/>`
  return buttonImage(PAPER, 0.8, triangle)
}

/** Named after the slide's background. */
export type CloseButtonVariant = `${'dark' | 'light'}${'' | 'Hovered'}`

const CLOSE_BUTTONS: Readonly<Record<CloseButtonVariant, readonly [disc: string, opacity: number, ink: string]>> = {
  dark: [PAPER, 0.8, INK],
  darkHovered: ['#FFFFFF', 1, INK],
  light: [INK, 0.7, '#FFFFFF'],
  lightHovered: [INK, 1, '#FFFFFF'],
}

export function closeButtonImage(variant: CloseButtonVariant): string {
  const [disc, opacity, ink] = CLOSE_BUTTONS[variant]
  return buttonImage(disc, opacity, strokeGlyph('M14 14l12 12M26 14L14 26', ink, 0.9))
}

function strokeGlyph(pathData: string, color: string, opacity: number): string {
  const stroke = `stroke="${color}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"`
  return `<path d="${pathData}" fill="none" ${stroke} opacity="${opacity}"/>`
}

function buttonImage(discColor: string, discOpacity: number, glyph: string): string {
  const disc = `<circle cx="20" cy="20" r="20" fill="${discColor}" fill-opacity="${discOpacity}"/>`
  // The namespace is required: an SVG loaded as an image is parsed as XML and would not be drawn
  // without it.
  const markup = `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40" viewBox="0 0 40 40">${disc}${glyph}</svg>`
  return uriForData(encodeBase64(markup), 'image/svg+xml')
}
