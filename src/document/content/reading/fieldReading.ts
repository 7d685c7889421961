import { doesExist } from '../../../basics/existence'
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import { isRawObject, type RawObject } from '../../../basics/rawJson'
import type { DeserializationWarningCode, DeserializeOptions } from './warnings'

export interface ReadingContext {
  /** Fails for an id that was there before. */
  readonly registerId: (id: string) => void
  readonly options: DeserializeOptions
}

/** The element whose fields are being read: warnings name it. */
export interface FieldOwner {
  readonly id: string
  readonly json: RawObject
  readonly context: ReadingContext
}

/** Takes a value that is present and not null into the patch, or warns and leaves the patch as it is. */
export type FieldReader<Patch> = (patch: Patch, value: unknown, key: string, owner: FieldOwner) => void

/** The keys that an object may have, in the order in which they are read. */
export type FieldTable<Patch> = readonly (readonly [key: string, read: FieldReader<Patch>])[]

export function readFields<Patch>(patch: Patch, json: RawObject, owner: FieldOwner, table: FieldTable<Patch>): void {
  for (const [key, read] of table) {
    const value = json[key]
    if (doesExist(value)) read(patch, value, key, owner)
  }
}

export function warn(owner: FieldOwner, code: DeserializationWarningCode, field: string, droppedValue?: unknown): void {
  owner.context.options.onWarning?.({
    code,
    ownerId: owner.id,
    field,
    ...(droppedValue === undefined ? {} : { droppedValue }),
  })
}

/**
 * Checks that a value is an element, an object with an id, and registers the id before anything else of it is read.
 * Warns and answers null otherwise.
 */
export function identify(value: unknown, context: ReadingContext): FieldOwner | null {
  if (!isIdentified(value)) {
    context.options.onWarning?.({ code: 'MISSING_ID', ...(value === undefined ? {} : { droppedValue: value }) })
    return null
  }
  context.registerId(value.id)
  return { id: value.id, json: value, context }
}

export const isIdentified = (value: unknown): value is RawObject & { readonly id: string } =>
  isRawObject(value) && typeof value.id === 'string'

/** JSON texts can hold numbers that are too large to be numbers here; nothing could write these back. */
export const isNumber = (value: unknown): value is number => Number.isFinite(value)

// Far beyond every map and every topic. Larger ones would keep the page busy for ever, and end in no number at all.
const GREATEST_LENGTH = 1_000_000
export const GREATEST_TOPIC_LENGTH = 100_000

export const isLength = (value: unknown): value is number => isNumber(value) && Math.abs(value) <= GREATEST_LENGTH

export const isPoint = (value: unknown): value is RawObject & Point =>
  isRawObject(value) && isLength(value.x) && isLength(value.y)

const isSize = (value: unknown): value is RawObject & Size =>
  isRawObject(value) && isLength(value.width) && isLength(value.height)

type PatchWith<Field extends string, Value> = { [Key in Field]?: Value | null }

export function text<Field extends string>(field: Field): FieldReader<PatchWith<Field, string>> {
  return (patch, value, key, owner) => {
    if (typeof value === 'string') patch[field] = value
    else warn(owner, 'INVALID_FIELD', key, value)
  }
}

/** For fields that hold numbers as their shortest decimal text. */
export function textOrNumber<Field extends string>(field: Field): FieldReader<PatchWith<Field, string>> {
  return (patch, value, key, owner) => {
    if (typeof value === 'string') patch[field] = value
    else if (isNumber(value)) patch[field] = String(value)
    else warn(owner, 'INVALID_FIELD', key, value)
  }
}

/** For what a topic measures; times and counts are read elsewhere. */
export function number<Field extends string>(field: Field): FieldReader<PatchWith<Field, number>> {
  return (patch, value, key, owner) => {
    if (isLength(value) && Math.abs(value) <= GREATEST_TOPIC_LENGTH) patch[field] = value
    else warn(owner, 'INVALID_FIELD', key, value)
  }
}

export function boolean<Field extends string>(field: Field): FieldReader<PatchWith<Field, boolean>> {
  return (patch, value, key, owner) => {
    if (typeof value === 'boolean') patch[field] = value
    else warn(owner, 'INVALID_FIELD', key, value)
  }
}

export function texts<Field extends string>(field: Field): FieldReader<PatchWith<Field, readonly string[]>> {
  return (patch, value, key, owner) => {
    const members = readTexts(value, key, owner)
    if (members) patch[field] = members
  }
}

export function readTexts(value: unknown, key: string, owner: FieldOwner): readonly string[] | null {
  if (!Array.isArray(value)) {
    warn(owner, 'INVALID_FIELD', key, value)
    return null
  }
  return value.filter((member: unknown, index): member is string => {
    if (typeof member === 'string') return true
    warn(owner, 'INVALID_FIELD', `${key}[${index}]`, member)
    return false
  })
}

export function point<Field extends string>(field: Field): FieldReader<PatchWith<Field, Point>> {
  return (patch, value, key, owner) => {
    if (isPoint(value)) patch[field] = pointOf(value)
    else warn(owner, 'INVALID_COMPOSITE', key, value)
  }
}

export const pointOf = ({ x, y }: Point): Point => ({ x, y })

export function size<Field extends string>(field: Field): FieldReader<PatchWith<Field, Size>> {
  return (patch, value, key, owner) => {
    if (isSize(value)) patch[field] = { width: value.width, height: value.height }
    else warn(owner, 'INVALID_COMPOSITE', key, value)
  }
}

/** For values that are objects with fields of their own. */
export function object<Patch>(read: (patch: Patch, value: RawObject, owner: FieldOwner) => void): FieldReader<Patch> {
  return (patch, value, key, owner) => {
    if (isRawObject(value)) read(patch, value, owner)
    else warn(owner, 'INVALID_FIELD', key, value)
  }
}

export function list<Patch>(
  read: (patch: Patch, value: readonly unknown[], owner: FieldOwner) => void,
): FieldReader<Patch> {
  return (patch, value, key, owner) => {
    if (Array.isArray(value)) read(patch, value, owner)
    else warn(owner, 'INVALID_FIELD', key, value)
  }
}

/** Lists of elements; members that yield nothing are left out. */
export function elements<Field extends string, Element>(
  field: Field,
  readElement: (value: unknown, context: ReadingContext) => Element | null,
): FieldReader<PatchWith<Field, readonly Element[]>> {
  return (patch, value, key, owner) => {
    if (!Array.isArray(value)) {
      warn(owner, 'INVALID_FIELD', key, value)
      return
    }
    const read: Element[] = []
    for (const member of value) {
      const element = readElement(member, owner.context)
      if (element !== null) read.push(element)
    }
    patch[field] = read
  }
}

/** The style classes of an element, without the name of its own kind. */
export function classes(kind: string): FieldReader<PatchWith<'classes', readonly string[]>> {
  return (patch, value, key, owner) => {
    if (typeof value === 'string') patch.classes = value.split(' ').filter(name => name !== '' && name !== kind)
    else warn(owner, 'INVALID_FIELD', key, value)
  }
}
