import { requireValue } from '../../basics/existence'
import type { BoundaryLayoutKind } from '../figures/boundaryFigure'
import type { SummaryLayoutKind } from '../figures/summaryFigure'
import type { LayoutRecords } from '../store/layoutRecords'
import type { ReusabilityHelper } from '../store/reusability'
import { LayoutInForce } from '../topic/passes/layoutInForce'

/** A boundary or a summary while a run makes it: every member is read from the store when it is asked for. */
export class StoredRangeFigure<LayoutKind extends BoundaryLayoutKind | SummaryLayoutKind> {
  private readonly layout: LayoutInForce<LayoutKind>

  constructor(
    private readonly key: string,
    protected readonly store: ReusabilityHelper,
    modelKind: 'boundaryModelAttributes' | 'summaryModelAttributes',
    firstLayoutKind: LayoutKind,
    kindsOfPasses: readonly [estimated: LayoutKind, coordinated: LayoutKind, validated: LayoutKind],
  ) {
    const parentTopicId = () => store.get(modelKind, key, { noTrack: true })?.parentTopicId ?? null
    this.layout = new LayoutInForce(store, parentTopicId, firstLayoutKind, kindsOfPasses)
  }

  get keyOfLayout(): LayoutKind {
    return this.layout.current
  }
  set keyOfLayout(kind) {
    this.layout.current = kind
  }

  protected read<Kind extends keyof LayoutRecords>(kind: Kind): NonNullable<LayoutRecords[Kind]> {
    return requireValue(this.store.get(kind, this.key))
  }

  /** Members one by one, because a title changes with every key that is typed into it, and the rest doesn't. */
  protected readLayout<Name extends keyof LayoutRecords[LayoutKind] & string>(
    name: Name,
  ): LayoutRecords[LayoutKind][Name] {
    return this.store.getMember(this.keyOfLayout, this.key, name)
  }
}
