import { deepCopyJson, makeNameRecord } from '../repository/access'
import type { JsonValue } from '../repository/elements'
import type { ExtensionsPatch } from '../repository/patches'

/** What a patch of this kind can set as a plain attribute; null removes the attribute. */
export type AttributesOf<Patch> = Partial<Omit<Patch, 'id'>>

/** An extension as callers give it: any JSON content, and the files that it uses. */
export interface ExtensionInput {
  readonly content?: unknown
  readonly resources?: readonly string[] | null
}

/** The base of builders and of mutations of one element: fluent setters over one patch. */
export abstract class PatchEditor<Patch extends { id: string }> {
  constructor(readonly patch: Patch) {}

  get id(): string {
    return this.patch.id
  }

  /** Merges a copy of the attributes into the patch; the later value of a key wins. */
  attrs(values: AttributesOf<Patch>): this {
    mergeAttributes(this.patch, deepCopyJson(values))
    return this
  }
}

/** The base for sheets and topics, which carry extensions. */
export abstract class ExtensiblePatchEditor<
  Patch extends { id: string; extensions?: ExtensionsPatch | null },
> extends PatchEditor<Patch> {
  /** Null removes the extension. */
  extensionBy(provider: string, extension: ExtensionInput | null): this {
    setExtension(this.patch, provider, extension)
    return this
  }
}

export function mergeAttributes<Patch extends object>(patch: Patch, values: Partial<Patch>): void {
  for (const [key, value] of Object.entries(values)) {
    // Defined instead of assigned: the name "__proto__" must not reach the patch's prototype.
    Object.defineProperty(patch, key, { value, writable: true, enumerable: true, configurable: true })
  }
}

export function setExtension(
  patch: { extensions?: ExtensionsPatch | null },
  provider: string,
  extension: ExtensionInput | null,
): void {
  // A copy: a patch made by cloning shares its records with the document that it came from.
  patch.extensions = makeNameRecord(patch.extensions)
  patch.extensions[provider] = extension && {
    content: deepCopyJson((extension.content ?? null) as JsonValue),
    resources: [...(extension.resources ?? [])],
  }
}
