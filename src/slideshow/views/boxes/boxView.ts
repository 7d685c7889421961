import { rememberingLast } from '../../../basics/remembering'
import type { Box, BoxId } from '../../../slides/records/box'
import { type BoxState, mergeSlideStates, type SlideState } from '../../../slides/records/slideState'
import { decomposeTransformList, transformChanges } from '../../../slides/records/transformList'
import { AnimationTransaction } from '../animation/animationTransaction'
import type { DrawnElement } from '../animation/tweenEngine'
import { placeAt, setStyles } from '../elements'
import { type BoxAction, findResponder, View, type ViewOptions } from '../view'

export interface BoxViewOptions<Shown extends Box> extends ViewOptions {
  readonly box: Shown
}

/** The values that are performed only when they change, so that an update doesn't start a running tween anew. */
type TweenedValues = Pick<BoxState, 'opacity' | 'strokeOffset'>

/** Shows one box under its state, and passes pointer events on it to the presentation view. */
export abstract class BoxView<
  Shown extends Box = Box,
  ViewElement extends DrawnElement = DrawnElement,
> extends View<ViewElement> {
  /** `update` must follow a change. */
  box: Shown
  protected readonly renderedState: { -readonly [Name in keyof TweenedValues]: TweenedValues[Name] } = {}
  protected abstract readonly className: string
  private renderedTransform = decomposeTransformList()
  private cachedState: BoxState | null = null

  constructor(options: BoxViewOptions<Shown>) {
    super(options)
    this.box = options.box
  }

  get subviews(): readonly BoxView[] {
    return []
  }

  /** What the slide's state and, above it, the presentation's state say of this box, as of the last update. */
  get state(): BoxState {
    this.cachedState ??= boxStatesOf(
      findResponder(this, 'slideState')?.slideState,
      findResponder(this, 'presentationState')?.presentationState,
    ).get(this.box.id) ?? { id: this.box.id }
    return this.cachedState
  }

  override update(): void {
    this.beginUpdate()
    const { box, state, el } = this
    placeAt(el, box.bounds)
    setStyles(el, {
      transformOrigin: state.transformOrigin ?? box.transformOrigin ?? 'center center',
      transition: state.transition ?? '',
      cursor: box.requestForHit && this.isHitAllowed ? 'pointer' : '',
      pointerEvents: this.takesPointer ? '' : 'none',
    })
    this.updateStyle(state, 'opacity', (opacity = 1) => AnimationTransaction.perform(el, { opacity }))
    this.updateTransform()
  }

  override connect(): void {
    super.connect()
    const isHoverable = () => this.box.requestForHit !== undefined || this.box.contentType === 'image'
    this.listen(this.el, 'click', event => this.box.requestForHit && this.reportHit(event))
    this.listen(this.el, 'mouseenter', () => isHoverable() && this.report('boxViewDidGetPointerEntered'))
    this.listen(this.el, 'mouseleave', () => isHoverable() && this.report('boxViewDidGetPointerLeft'))
    this.listen(this.el, 'mousedown', () => this.box.requestForHit && this.report('boxViewDidGetPointerCaptured'))
    this.listen(this.el, 'mouseup', () => this.box.requestForHit && this.report('boxViewDidGetPointerReleased'))
  }

  /** To be called when the element has been put into the page or moved within it, which loses scroll positions. */
  didEnterDocument(): void {}

  /** The part of an update that no box view goes without. */
  protected beginUpdate(): void {
    this.cachedState = null
    const classes = [this.className, ...this.box.roles.map(role => `muffin-view-role-${role}`)].join(' ')
    if (this.el.getAttribute('class') !== classes) this.el.setAttribute('class', classes)
  }

  /** Applies the state's value, or else the box's, when it differs from the one applied last. */
  protected updateStyle<Name extends keyof TweenedValues>(
    state: TweenedValues,
    name: Name,
    apply: (value: TweenedValues[Name]) => void,
  ): void {
    const own: TweenedValues = this.box
    const value = state[name] ?? own[name]
    if (value === this.renderedState[name]) return
    apply(value)
    this.renderedState[name] = value
  }

  /** A state adds to the box's own transform, which is all that stays when the state goes. */
  private updateTransform(): void {
    const lists = [this.box.transform, this.state.transform]
    const transform = decomposeTransformList(lists.flatMap((list = 'none') => (list === 'none' ? [] : list)))
    const changes = transformChanges(this.renderedTransform, transform)
    if (changes.length > 0) AnimationTransaction.perform(this.el, { transform: changes })
    this.renderedTransform = transform
  }

  /** What doesn't show lets the pointer through to what does. */
  protected get takesPointer(): boolean {
    return (this.state.opacity ?? this.box.opacity) !== 0
  }

  protected get isHitAllowed(): boolean {
    return this.isInPresenterPerspective && !!findResponder(this, 'presentationState')?.presentationState.showCursor
  }

  protected get isInPresenterPerspective(): boolean {
    return this.connected && findResponder(this, 'presentationState')?.presentationState.mode === 'presenterPerspective'
  }

  protected reportHit(click: MouseEvent, action?: BoxAction): void {
    const responder = findResponder(this, 'boxViewDidGetHit')
    if (responder || action) click.stopPropagation()
    responder?.boxViewDidGetHit(this, action)
  }

  private report(name: `boxViewDidGetPointer${'Entered' | 'Left' | 'Captured' | 'Released'}`): void {
    findResponder(this, name)?.[name](this)
  }
}

// All boxes of a slide ask in a row: the states are merged once for them.
const boxStatesOf = rememberingLast(
  (slideState?: SlideState, presentationState?: SlideState): ReadonlyMap<BoxId, BoxState> =>
    new Map(mergeSlideStates(slideState, presentationState).boxes?.map(state => [state.id, state])),
)

/** Depth first, a group before its subviews. */
export function* walkBoxViews(views: readonly BoxView[]): Generator<BoxView> {
  for (const view of views) {
    yield view
    yield* walkBoxViews(view.subviews)
  }
}

export function boxViewsById(views: readonly BoxView[]): ReadonlyMap<BoxId, BoxView> {
  return new Map([...walkBoxViews(views)].map(view => [view.box.id, view]))
}
