/*
 * Builds the content of an SVG pattern from a tile: first its path, then its views in order, so
 * that later ones lie on top. Images that occur more than once are stored in a defs element inside
 * the pattern and drawn by reference; other views get elements of their own. The pattern must have
 * its id before it is drawn, because the ids of the stored images begin with it. Each drawn view
 * is placed by updateTransform, also when it is only a reference.
 */
import { plainTextOf } from '../../text/textSpan'
import type { FillTile, ImageView, TextView } from '../../view/viewRecord'
import { cssFontFamilies, svgPathData, toCSSColor } from '../cssText'
import { type NodeFactory, SVGNamespace, setOrRemoveAttribute } from '../elements'
import { updateImage, updateShape, updateTransform } from './viewAttributes'

/** Draws a tile into its pattern element, in place of what the pattern held. */
export function renderFillTilePattern(pattern: SVGPatternElement, tile: FillTile, document: NodeFactory): void {
  pattern.setAttribute('width', String(tile.width))
  pattern.setAttribute('height', String(tile.height))
  // This also drops the stored images of an earlier drawing, so their ids are free again.
  pattern.replaceChildren()
  if (tile.path) {
    const path = document.createElementNS(SVGNamespace, 'path')
    path.setAttribute('d', svgPathData(tile.path))
    path.setAttribute('fill', toCSSColor(tile.fillColor) ?? 'none')
    path.setAttribute('stroke', toCSSColor(tile.strokeColor) ?? 'none')
    setOrRemoveAttribute(path, 'stroke-width', tile.lineWidth)
    setOrRemoveAttribute(path, 'stroke-linecap', tile.lineCap)
    pattern.append(path)
  }
  const views = tile.views ?? []
  const useSharedImage = shareRepeatedImages(pattern, views, document)
  for (const view of views) {
    const element =
      view.type === 'image' ? (useSharedImage(view) ?? createImage(view, document)) : createStatic(view, document)
    // Views of a type that createStatic doesn't know give null and are left out.
    if (!element) continue
    updateTransform(element, view)
    pattern.append(element)
  }
}

function createStatic(view: NonNullable<FillTile['views']>[number], document: NodeFactory): SVGElement | null {
  if (view.type === 'text') return createSvgTextElement(view, document)
  if (view.type !== 'shape') return null
  const element = document.createElementNS(SVGNamespace, 'path')
  // Set before updateShape, so that whatever it writes replaces these.
  element.setAttribute('stroke', 'none')
  element.setAttribute('fill', 'none')
  updateShape(element, view)
  setOrRemoveAttribute(element, 'opacity', view.opacity)
  return element
}

function createImage(view: ImageView, document: NodeFactory): SVGImageElement {
  const element = document.createElementNS(SVGNamespace, 'image')
  element.setAttribute('preserveAspectRatio', 'none')
  updateImage(element, view)
  return element
}

/**
 * Images that a tile repeats at one size are stored once: a watermark shows the same stamp many times. The answer
 * gives the reference to draw for an image, or null for one that stands alone.
 */
function shareRepeatedImages(
  pattern: SVGPatternElement,
  views: readonly { readonly type: string }[],
  document: NodeFactory,
): (view: ImageView) => SVGUseElement | null {
  // Counted before anything is drawn: the first of several equal images must already become a
  // reference.
  const counts = new Map<string, number>()
  for (const view of views) {
    if (!isImageView(view)) continue
    const key = sharingKeyOf(view)
    counts.set(key, (counts.get(key) ?? 0) + 1)
  }
  if (![...counts.values()].some(count => count > 1)) return () => null

  const definitions = document.createElementNS(SVGNamespace, 'defs')
  pattern.append(definitions)
  const sharedIds = new Map<string, string>()
  return view => {
    const key = sharingKeyOf(view)
    if ((counts.get(key) ?? 0) < 2) return null
    let id = sharedIds.get(key)
    if (id === undefined) {
      // Two stamps A and one stamp B in a pattern p give the image p-tile-image-0 and two
      // references to it, while B is drawn by itself. The id is taken before the map grows, so the
      // numbers start at 0.
      id = `${pattern.id}-tile-image-${sharedIds.size}`
      sharedIds.set(key, id)
      const image = createImage(view, document)
      image.id = id
      definitions.append(image)
    }
    const reference = document.createElementNS(SVGNamespace, 'use')
    reference.setAttribute('href', `#${id}`)
    return reference
  }
}

function isImageView(view: { readonly type: string }): view is ImageView {
  return view.type === 'image'
}

/**
 * A 40 by 20 image a.png without aspectFit gives 40x20/ a.png. Images with equal keys are all
 * drawn from the first one, so whatever must tell two apart belongs in here.
 */
function sharingKeyOf({ width, height, aspectFit, src }: ImageView): string {
  return `${width ?? ''}x${height ?? ''}/${aspectFit ?? ''} ${src}`
}

/** A text as plain SVG text: patterns don't draw HTML. */
function createSvgTextElement(view: TextView, document: NodeFactory): SVGTextElement {
  const element = document.createElementNS(SVGNamespace, 'text')
  element.setAttribute('font-size', String(view.fontSize ?? 16))
  // No families give the empty text, which leaves the attribute out.
  setOrRemoveAttribute(element, 'font-family', cssFontFamilies(view.fontFamily ?? []))
  setOrRemoveAttribute(element, 'font-weight', view.fontWeight)
  if (typeof view.fontItalic === 'boolean') element.setAttribute('font-style', view.fontItalic ? 'italic' : 'normal')
  setOrRemoveAttribute(element, 'text-decoration', view.textDecoration)
  setOrRemoveAttribute(element, 'font-variant-numeric', view.fontVariantNumeric)
  element.setAttribute('fill', toCSSColor(view.textColor) ?? 'currentColor')
  // Makes the position of the text its top edge instead of its baseline.
  element.setAttribute('dominant-baseline', 'text-before-edge')
  element.append(document.createTextNode(plainTextOf(view.content)))
  return element
}
