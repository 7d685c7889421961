/*
 * Animates the change between two slides on a single timeline, which is filled first and played at
 * the end. The target slide's launch effect chooses how its background shapes enter; the scale and
 * fly-in launches are joined by a cross-fade of the two contents, timed to fit them. Final
 * opacities, scales and positions are taken from the elements and boxes themselves, so that each
 * animation ends in the slide's own layout.
 */
import type { Size } from '../../basics/geometry/size'
import { decomposeTransformList } from '../../slides/records/transformList'
import { prepareStrokeDash, Timeline, type Timing } from '../views/animation/tweenEngine'
import { BackgroundShapeBoxView } from '../views/boxes/backgroundBoxViews'
import type { BoxView } from '../views/boxes/boxView'
import { opacityOf } from '../views/elements'
import type { SlideView } from '../views/slideView'

/** Fades from one slide's content to the other's, while the theme's shapes make their entrance. */
export async function performDissolve(duration: number, source: SlideView, target: SlideView): Promise<void> {
  // The shapes take times of their own, which would hold up a talk without animations.
  if (duration === 0) return
  const timeline = new Timeline({ duration, easing: 'easeInOutQuart' })
  // Fades to and from the elements' own opacity rather than 1, so half-transparent content does
  // not jump. The easings come after `timing` and cannot be overridden by it.
  const crossFadeContent = (timing: Timing = {}) =>
    timeline
      .add(source.contentEl, { opacity: [opacityOf(source.contentEl), 0] }, { ...timing, easing: 'easeOutQuad' })
      .add(target.contentEl, { opacity: [0, opacityOf(target.contentEl)] }, { ...timing, easing: 'easeInQuad' })
  const contentShapes = shapesAmong(target.boxViews)
  const allShapes = [...contentShapes, ...shapesAmong(target.backgroundBoxViews)]

  // At the end of the deck there is no target slide, and so no launch effect to read.
  if (!target.slide || allShapes.length === 0) crossFadeContent()
  else if (target.slide.backgroundShapeLaunchEffect === 'stroke-offset') addStrokeOffsetLaunch(timeline, allShapes)
  else if (target.slide.backgroundShapeLaunchEffect === 'scale') {
    addScaleLaunch(timeline, contentShapes, 2 * duration)
    // Ends together with the shapes: for a duration of 600, the launch takes 1200, and the fade
    // starts at 198 and lasts 1002.
    crossFadeContent({ delay: 0.33 * duration, duration: 1.67 * duration })
  } else {
    // The last argument is a delay, not a length: the shapes set off after one full transition
    // duration.
    addFlyInLaunch(timeline, contentShapes, target.slide, duration)
    crossFadeContent()
  }
  return timeline.play()
}

function shapesAmong(views: readonly BoxView[]): BackgroundShapeBoxView[] {
  return views.filter(view => view instanceof BackgroundShapeBoxView)
}

/** The shapes fade in and grow to their size. */
function addScaleLaunch(timeline: Timeline, shapes: readonly BackgroundShapeBoxView[], length: number): void {
  shapes.forEach(({ el, box }, index) => {
    const { scale } = decomposeTransformList(box.transform)
    // For a length of 1200, the first shape fades in from 0 to 396, the second from 204 to 600,
    // and later ones from 204 to 1200. All of them grow from 204 to 1200. The order of the shapes
    // therefore matters.
    const fading = { duration: (index < 2 ? 0.33 : 0.83) * length, delay: index === 0 ? 0 : 0.17 * length }
    const growing = { duration: 0.83 * length, delay: 0.17 * length }
    timeline
      .add(el, { opacity: [0, opacityOf(el)] }, fading)
      .add(el, { scaleX: [0.77 * scale.x, scale.x], scaleY: [0.77 * scale.y, scale.y] }, growing)
  })
}

/** Each shape comes from beyond the corner that is nearest to it, once the content is there. */
function addFlyInLaunch(timeline: Timeline, shapes: readonly BackgroundShapeBoxView[], slide: Size, delay: number) {
  // Decides each axis on its own, which together gives the corner. On a slide 1000 wide, a shape
  // 200 wide placed at 700 starts from 1200, and one placed at 100 from -200. A place exactly in
  // the middle counts as the far side.
  const flight = (place: number, extent: number, slideExtent: number) =>
    [place < slideExtent / 2 ? -extent : slideExtent + extent, place] as const
  for (const { el, box } of shapes) {
    const { translate, scale } = decomposeTransformList(box.transform)
    // Uses the scaled size, since an enlarged shape must start further out to be hidden.
    const translateX = flight(translate.x, box.bounds.width * scale.x, slide.width)
    const translateY = flight(translate.y, box.bounds.height * scale.y, slide.height)
    const easing = box.privilegedAnimation === 'bouncing' ? 'spring(0.3, 20, 3, 0)' : undefined
    timeline.add(el, { translateX, translateY }, { delay, easing })
  }
}

const LEAF = { delay: 1000, duration: 600 }
/** In milliseconds, whatever the transition's duration. Other shapes are there from the start. */
const OUTLINE_TIMINGS: ReadonlyMap<string, Timing> = new Map([
  ['frame-shape', { delay: 0, duration: 1000 }],
  ['curve-line', { delay: 800, duration: 1000 }],
  ['left-leaf-shape', LEAF],
  ['middle-leaf-shape', LEAF],
  ['right-leaf-shape', LEAF],
  ['fold-line', { delay: 1500, duration: 800 }],
])

/** Line art draws itself, and the flower turns into view. */
function addStrokeOffsetLaunch(timeline: Timeline, shapes: readonly BackgroundShapeBoxView[]): void {
  const easing = 'linear'
  for (const { el, pathEl, box } of shapes) {
    // Undefined for shapes without an entry, which then get no animation unless they are the
    // flower.
    const outlineTiming = OUTLINE_TIMINGS.get(box.shapeId)
    if (box.shapeId === 'flower-shape') {
      // Turns back by 160 to the rotation of the layout: a box with rotate 10 goes from 170 to 10.
      // The fade ends at 2000, while the turn goes on until 2600.
      const { rotate } = decomposeTransformList(box.transform)
      timeline
        .add(el, { rotate: [rotate + 160, rotate] }, { delay: 1000, duration: 1600, easing })
        .add(el, { opacity: [0, opacityOf(el)] }, { delay: 1000, duration: 1000, easing })
    } else if (outlineTiming && pathEl instanceof SVGGeometryElement) {
      timeline.add(pathEl, { strokeDashoffset: [prepareStrokeDash(pathEl), 0] }, { ...outlineTiming, easing })
    }
  }
}
