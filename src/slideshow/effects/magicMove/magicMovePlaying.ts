/*
 * Plays a prepared move between two slide views by letting clones of the paired boxes glide while
 * the originals are hidden. The target's background and content are first moved into the source
 * view, then a tween for every change goes onto one shared timeline, and only then does it play.
 * Boxes without a partner to glide to fade or switch in place. Once the timeline is done, the
 * overlay layers go and the target gets its own elements back.
 */
import type { Point } from '../../../basics/geometry/point'
import type { BackgroundShapeBox, ImageBox, ShapeBox } from '../../../slides/records/box'
import { decomposeTransformList } from '../../../slides/records/transformList'
import { cssPx } from '../../../toolkit/svg/cssText'
import { type DrawnElement, setValues, Timeline } from '../../views/animation/tweenEngine'
import { BackgroundColorBrickBoxView, BackgroundShapeBoxView } from '../../views/boxes/backgroundBoxViews'
import { type BoxView, boxViewsById } from '../../views/boxes/boxView'
import { SHAPE_PATH_CLASS, ShapeBoxView, viewBoxOf } from '../../views/boxes/shapeBoxView'
import { AT_ORIGIN, cloneOf, makeElement, opacityOf, setMaskImage, setStyles } from '../../views/elements'
import type { SlideView } from '../../views/slideView'
import { type MorphPlay, playTextMorphs } from '../textMorph/morphPlaying'
import type { BoxMove, MagicMoveData } from './magicMoveData'
import type { PictureFlight } from './picturePairs'

// While the move plays, the source view holds the layers of both slides, and stand-ins do the travelling:
//
//   top      main overlay: texts, shapes, pictures
//            the target's content, without what is still on its way
//            the source's content, without what has left
//            front bricks · background shapes · rear bricks
//            the target's background
//   bottom   the source's background

interface Stage {
  readonly timeline: Timeline
  readonly duration: number
  readonly layers: Readonly<Record<'rearBricks' | 'backgroundShapes' | 'frontBricks' | 'main', HTMLElement>>
}

type MoveOf<Kind extends BoxMove['kind']> = Extract<BoxMove, { readonly kind: Kind }>

/** Resolves when everything has arrived and both views are whole again. */
export async function performMagicMove(duration: number, data: MagicMoveData, source: SlideView, target: SlideView) {
  const [rearBricks, backgroundShapes, frontBricks, main] = [
    overlayLayer(),
    overlayLayer(),
    overlayLayer(),
    overlayLayer(),
  ]
  // Tweens added below without timing of their own rely on this duration and easing.
  const timeline = new Timeline({ duration, easing: 'easeInOutQuart' })
  const stage: Stage = { timeline, duration, layers: { rearBricks, backgroundShapes, frontBricks, main } }
  // An element has one parent, so these calls take the background and the content out of the
  // target view. They must be put back after the move.
  source.backgroundEl.after(target.backgroundEl)
  source.contentEl.after(target.contentEl)
  source.contentEl.before(rearBricks, backgroundShapes, frontBricks)
  // The main layer hangs beside the source view, outside both contents, so it has to carry the
  // target's clip itself.
  main.style.clipPath = target.contentClipPath
  source.el.parentElement?.append(main)
  target.didEnterDocument()

  const hiddenViews = addMoves(stage, data, source, target)
  // In the same frame in which the stand-ins appear, or everything would show twice for a moment.
  for (const { el } of hiddenViews) el.style.visibility = 'hidden'
  await timeline.play()

  for (const { el } of hiddenViews) el.style.visibility = ''
  for (const layer of Object.values(stage.layers)) layer.remove()
  // Background first and content last, around whatever else the target view holds.
  target.el.prepend(target.backgroundEl)
  target.el.append(target.contentEl)
  target.didEnterDocument()
}

function overlayLayer(): HTMLElement {
  const styles = { ...AT_ORIGIN, width: '100%', height: '100%', transform: 'translateZ(0)', pointerEvents: 'none' }
  return makeElement('div', styles)
}

/** Answers the views that have stand-ins. */
function addMoves(
  stage: Stage,
  { moves, showDataSet }: MagicMoveData,
  source: SlideView,
  target: SlideView,
): BoxView[] {
  const { timeline, duration, layers } = stage
  const targetViews = boxViewsById(target.boxViews)
  const hiddenViews: BoxView[] = []
  const texts: MorphPlay[] = []
  const half = duration / 2

  // Moves are keyed by the id of the source's box. A background shape may continue in a box with
  // another id, which its move names; the other kinds look for the same id in the target.
  source.forEachBoxView(view => {
    const move = moves.get(view.box.id)
    if (!move) return
    const partner = targetViews.get(move.kind === 'backgroundShape' ? move.targetBoxId : view.box.id)
    if (move.kind === 'hide') {
      // With a duration of 1000, boxes that leave fade from 0 to 500, and those of showDataSet
      // come in from 500 to 1000.
      if (opacityOf(view.el) > 0) timeline.add(view.el, { opacity: [opacityOf(view.el), 0] }, { duration: half })
    } else if (move.kind === 'swap') {
      // Set outright, not tweened: the source's box gives way to the target's before the timeline
      // starts. Neither is put on the hidden list.
      setValues(view.el, { opacity: 0 })
      if (partner) setValues(partner.el, { opacity: partner.box.opacity ?? 1 })
    } else {
      // Texts are only collected here, since their pieces are measured together after the loop.
      if (move.kind === 'text') texts.push(morphPlayOf(move))
      else if (partner) addStandIns(stage, move, view, partner)
      hiddenViews.push(view, ...(partner ? [partner] : []))
    }
  })
  // After the loop the pictures and shapes are already in the main layer, so travelling text is
  // appended above them, while layers of fading text are put beneath.
  playTextMorphs(texts, duration, layers.main, timeline)

  for (const id of showDataSet) {
    const el = targetViews.get(id)?.el
    // What is invisible so far has an entrance of its own, or none.
    if (el && opacityOf(el) > 0) timeline.add(el, { opacity: [0, opacityOf(el)] }, { duration: half, delay: half })
  }
  return hiddenViews
}

/**
 * The masks apply to fading pieces only. Travelling pieces go straight into the container and
 * cross the mask's edge freely.
 */
function morphPlayOf({ morph, sourceMask, targetMask }: MoveOf<'text'>): MorphPlay {
  const maskedLayer = (mask = '') => {
    const layer = makeElement('div')
    setMaskImage(layer, mask)
    return layer
  }
  return { morph, layers: { from: maskedLayer(sourceMask), to: maskedLayer(targetMask) } }
}

function addStandIns(stage: Stage, move: BoxMove, view: BoxView, partner: BoxView): void {
  if (move.kind === 'picture') {
    const standIn = move.source && addPicture(stage, view, move.source)
    // With two flights each clone shows its own look and the change is a fade between them. A lone
    // clone has to take on the other look itself.
    if (standIn && !move.target) addLookChange(stage, standIn, view, partner)
    // Appended after the source's clone, so it paints above it where both are in the same layer.
    if (move.target) addPicture(stage, partner, move.target)
  } else if (move.kind === 'shape' && view instanceof ShapeBoxView && partner instanceof ShapeBoxView) {
    addShape(stage, view, partner.box, move)
  } else if (move.kind === 'backgroundShape' && view instanceof BackgroundShapeBoxView) {
    if (partner instanceof BackgroundShapeBoxView) addBackgroundShape(stage, view, partner, move)
  } else if (view instanceof BackgroundColorBrickBoxView && partner instanceof BackgroundColorBrickBoxView) {
    addBrick(stage, view, partner)
  }
}

function addStandIn<Drawn extends DrawnElement>(layer: HTMLElement, el: Drawn, { x, y }: Point): Drawn {
  const standIn = layer.appendChild(cloneOf(el))
  // A highlight's CSS transition would make the stand-in lag behind its tween.
  setStyles(standIn, { left: cssPx(x), top: cssPx(y), transition: '' })
  return standIn
}

function addPicture({ timeline, layers }: Stage, view: BoxView, { position, steps }: PictureFlight): DrawnElement {
  // A blurred picture is a backdrop: on top it would cover the content that fades.
  const standIn = addStandIn(view.box.filter ? layers.frontBricks : layers.main, view.el, position)
  // Flights are measured between top left corners. Scaled by 2 around its centre, a picture 100
  // wide would land 50 too far left.
  standIn.style.transformOrigin = '0 0'
  for (const [values, timing] of steps) timeline.add(standIn, values, timing)
  return standIn
}

/** A picture that flies alone gains or loses its frame and its blur on the way. */
function addLookChange({ timeline }: Stage, standIn: Element, { box }: BoxView, { box: next }: BoxView): void {
  const image = standIn.querySelector('img')
  if (!image || box.contentType !== 'image' || next.contentType !== 'image') return
  // The stand-in arrives scaled, and its frame and its blur with it.
  const scale = next.bounds.width / box.bounds.width
  if (box.outlineWidth || next.outlineWidth) {
    // The colour is not tweened: it is the source's if that has an outline, else the target's. A
    // width of 0 counts as no outline.
    setStyles(image, { outlineStyle: 'solid', outlineColor: (box.outlineWidth ? box : next).outlineColor })
    // If the picture grows from 200 to 400, a final outline of 6 is tweened to 3, which the scale
    // of 2 shows as 6.
    timeline.add(image, { outlineWidth: [box.outlineWidth ?? 0, (next.outlineWidth ?? 0) / scale] })
  }
  // Reads 8 from "blur(8px)"; a missing filter or one of another form counts as 0.
  const blurOf = ({ filter = '' }: ImageBox) => Number(/^blur\((.+)px\)$/.exec(filter)?.[1] ?? 0)
  if (blurOf(box) || blurOf(next)) {
    timeline.add(image, { filter: [`blur(${blurOf(box)}px)`, `blur(${(blurOf(next) / scale).toFixed(2)}px)`] })
  }
}

function addShape({ timeline, layers }: Stage, { el, box }: ShapeBoxView, next: ShapeBox, move: MoveOf<'shape'>): void {
  const { source, target } = move
  const standIn = addStandIn(layers.main, el, source.position)
  standIn.style.willChange = 'transform, opacity'
  const { skew } = decomposeTransformList(next.transform)
  // Left and top hold the source's position, so the translation is the difference: from 100 to 340
  // it runs from 0 to 240. The size changes by width, height and viewBox, because a scale would
  // thicken the outline too.
  timeline.add(standIn, {
    width: [box.bounds.width, next.bounds.width],
    height: [box.bounds.height, next.bounds.height],
    viewBox: [viewBoxOf(box), viewBoxOf(next)],
    translateX: [0, target.position.x - source.position.x],
    translateY: [0, target.position.y - source.position.y],
    clipPath: [source.clipPath, target.clipPath],
    skewX: skew.ax,
    skewY: skew.ay,
    opacity: [box.opacity ?? 1, next.opacity ?? 1],
  })
  const path = standIn.querySelector<SVGElement>(`.${SHAPE_PATH_CLASS}`)
  // A rough shape moves and resizes, but keeps its drawn paths and their colours.
  if (!path || box.rough) return
  // Dashes have fixed lengths and would wander along the outline while it changes.
  path.removeAttribute('stroke-dasharray')
  timeline.addPathMorph(path, next.shapePath ?? '').add(path, colorsBetween(box, next))
}

function addBackgroundShape(
  { timeline, layers, duration }: Stage,
  { el, box }: BackgroundShapeBoxView,
  next: BackgroundShapeBoxView,
  { from, to }: MoveOf<'backgroundShape'>,
): void {
  // Unlike in addStandIn, left and top are not set: the translation runs between the positions
  // themselves, not from 0.
  const standIn = layers.backgroundShapes.appendChild(cloneOf(el))
  const [before, after] = [decomposeTransformList(box.transform), decomposeTransformList(next.box.transform)]
  // A bouncing shape takes half as long again, 1500 for a duration of 1000. Its scale and its path
  // must use this longer time as well, or they would part from the movement.
  const timing = { duration: next.box.privilegedAnimation === 'bouncing' ? 1.5 * duration : duration }
  const scale = next.scaleAfter(timing.duration)
  timeline.add(
    standIn,
    {
      translateX: [from.x, to.x],
      translateY: [from.y, to.y],
      rotate: [before.rotate, after.rotate],
      scaleX: scale.x,
      scaleY: scale.y,
      opacity: [box.opacity ?? 1, next.box.opacity ?? 1],
      ...colorsBetween(box, next.box),
    },
    timing,
  )
  // The outline comes from the target's live view. Without it, or without a child to morph, the
  // shape still travels but keeps its outline.
  const [path, nextPathData] = [standIn.firstElementChild, next.pathEl?.getAttribute('d')]
  if (!path || !nextPathData) return
  path.removeAttribute('stroke-dasharray')
  timeline.addPathMorph(path, nextPathData, timing)
}

/**
 * A missing colour becomes transparent, so both ends have a value and the colour fades in or out.
 */
function colorsBetween(from: ShapeBox | BackgroundShapeBox, to: ShapeBox | BackgroundShapeBox) {
  return {
    stroke: [from.strokeColor ?? 'transparent', to.strokeColor ?? 'transparent'],
    fill: [from.fillColor ?? 'transparent', to.fillColor ?? 'transparent'],
  } as const
}

/**
 * A fixed wait that does not grow with the duration: at 1000 a brick moves from 300 to 800.
 */
const BRICK_DELAY = 300

function addBrick(stage: Stage, { el, box }: BackgroundColorBrickBoxView, next: BackgroundColorBrickBoxView): void {
  const { timeline, layers, duration } = stage
  const [from, to] = [box.absBounds, next.box.absBounds]
  // The target's elevation picks the layer for the whole way, while the easing below is the source
  // box's.
  const standIn = addStandIn(next.box.elevation === 'foreground' ? layers.frontBricks : layers.rearBricks, el, from)
  timeline.add(
    standIn,
    {
      translateX: [0, to.x - from.x],
      translateY: [0, to.y - from.y],
      width: [from.width, to.width],
      height: [from.height, to.height],
      backgroundColor: [box.color ?? 'transparent', next.box.color ?? 'transparent'],
    },
    { delay: BRICK_DELAY, duration: duration / 2, easing: box.transitionEasing },
  )
}
