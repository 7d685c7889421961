import { requireArgumentKind } from '../../basics/existence'
import { deepCopyJson, makeNameRecord } from '../repository/access'
import type { CustomMarker, CustomMarkerGroup } from '../repository/elements'
import type { SheetPatch } from '../repository/patches'
import { BuilderFactory } from './builders/builderFactory'
import { TopicBuilder } from './builders/topicBuilder'
import { type AttributesOf, type ExtensionInput, mergeAttributes, setExtension } from './patchEditor'

export type StylePatch = NonNullable<NonNullable<SheetPatch['themeStyles']>[string]>

/** What can be set alike on a new sheet and on one that exists. */
export abstract class SheetPatchEditor extends BuilderFactory {
  constructor(readonly patch: SheetPatch) {
    super()
  }

  get id(): string {
    return this.patch.id
  }

  attrs(values: AttributesOf<SheetPatch>): this {
    mergeAttributes(this.patch, deepCopyJson(values))
    return this
  }

  /** Null removes the extension. */
  extensionBy(provider: string, extension: ExtensionInput | null): this {
    setExtension(this.patch, provider, extension)
    return this
  }

  /** The whole topic tree of the sheet. */
  rootTopic(topic: TopicBuilder): this {
    this.patch.rootTopic = requireArgumentKind(topic, TopicBuilder).patch
    return this
  }

  /** Null removes the group. */
  customMarkerGroupDescriptionFor(groupId: string, group: CustomMarkerGroup | null): this {
    this.patch.customMarkerGroups = makeNameRecord(this.patch.customMarkerGroups)
    this.patch.customMarkerGroups[groupId] = group
    return this
  }

  /** Adds the marker, and its group, unless the sheet has them. */
  ensureCustomMarker(groupId: string, marker: CustomMarker): this {
    this.patch.ensureCustomMarkers = [...(this.patch.ensureCustomMarkers ?? []), { groupId, marker }]
    return this
  }

  /** Null removes the name. */
  legendMarkerNameFor(markerId: string, name: string | null): this {
    this.patch.legendMarkers = makeNameRecord(this.patch.legendMarkers)
    this.patch.legendMarkers[markerId] = name === null ? null : { name }
    return this
  }

  /** Replaces one style class, or each class of a record; null removes a class. */
  styleFor(className: string, style?: StylePatch | null): this
  styleFor(styles: Readonly<Record<string, StylePatch | null>>): this
  styleFor(target: string | Readonly<Record<string, StylePatch | null>>, style?: StylePatch | null): this {
    this.patch.themeStyles = makeNameRecord(this.patch.themeStyles)
    const styles = this.patch.themeStyles
    if (typeof target === 'string') styles[target] = style ? { ...style } : null
    else for (const [className, each] of Object.entries(target)) styles[className] = each
    return this
  }
}
