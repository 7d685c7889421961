import { clamp } from '../../../basics/numbers'
import { parseARGBColor, toARGBString } from '../../../toolkit/color/argbText'
import type { Rgba } from '../../../toolkit/color/rgba'
import { type FontFace, matchingFontFor } from '../../../toolkit/text/fonts'
import { FontWeight } from '../../../toolkit/text/textEnums'
import { isInternalClass } from '../../../toolkit/vocabulary/shapeIds'
import type { PropertyComputer, PropertyComputingOptions } from './propertyComputer'

// Computers that show the values of another one in another form.

/** Like `mapPropertyComputer`; where the computer has choices, the extra ones follow them. */
export function extendPropertyComputer<Inner, Shown>(
  computer: PropertyComputer<Inner>,
  toDisplay: (value: Inner, options: PropertyComputingOptions) => Shown,
  fromDisplay: (shown: Shown, current: Inner, options: PropertyComputingOptions) => Inner,
  extraPossibleValues: readonly Shown[] = [],
): PropertyComputer<Shown> {
  return (context, options = {}) => {
    const property = computer(context, options)
    if (!property) return null
    const { value, values, possibleValues, mutate } = property
    const show = (inner: Inner) => toDisplay(inner, options)
    return {
      value: show(value),
      values: values.map(show),
      ...(possibleValues && { possibleValues: [...possibleValues.map(show), ...extraPossibleValues] }),
      mutate: mutate && (shown => mutate(fromDisplay(shown, value, options))),
    }
  }
}

export const mapPropertyComputer = <Inner, Shown>(
  computer: PropertyComputer<Inner>,
  toDisplay: (value: Inner, options: PropertyComputingOptions) => Shown,
  fromDisplay: (shown: Shown, current: Inner, options: PropertyComputingOptions) => Inner,
): PropertyComputer<Shown> => extendPropertyComputer(computer, toDisplay, fromDisplay)

/** Shows the fallback for null, and writes null for it. */
export const nonNullablePropertyComputer = <Value>(
  computer: PropertyComputer<Value | null>,
  fallback: Value,
  extraPossibleValues: readonly Value[] = [],
): PropertyComputer<Value> =>
  extendPropertyComputer<Value | null, Value>(
    computer,
    value => value ?? fallback,
    shown => (shown === fallback ? null : shown),
    extraPossibleValues,
  )

/** The same, with the fallback as the last choice. */
export const nonnullEnumPropertyOf = <Value>(computer: PropertyComputer<Value | null>, fallback: Value) =>
  nonNullablePropertyComputer(computer, fallback, [fallback])

export const percentagePropertyComputerOf = (computer: PropertyComputer<number>) =>
  mapPropertyComputer(
    computer,
    // 0.29 times 100 is a hair less than 29.
    fraction => Math.floor(Number((fraction * 100).toFixed(6))),
    percent => percent / 100,
  )

export const opacityPropertyComputerFromColor = (computer: PropertyComputer<Rgba>) =>
  mapPropertyComputer(
    computer,
    color => color.a,
    (opacity, color) => ({ ...color, a: clamp(opacity, 0, 1) }),
  )

/** Colors as hosts write them. Writing fails for a text that is no color. */
export const argbPropertyOf = (computer: PropertyComputer<Rgba>) =>
  mapPropertyComputer(computer, toARGBString, text => parseARGBColor(text))

/** Hides a class that a structure uses for its own drawing, unless people can choose another. */
export const normalizeInternalPropertyOf =
  (computer: PropertyComputer<string>): PropertyComputer<string> =>
  (context, options) => {
    const property = computer(context, options)
    return property && isInternalClass(property.value) && !property.mutate ? null : property
  }

/** The family alone. A new one is written in its installed face that comes nearest to the present one. */
export const fontFamilyPropertyComputerOf =
  (computer: PropertyComputer<FontFace>): PropertyComputer<string> =>
  (context, options = {}) => {
    const property = computer(context, options)
    if (!property) return null
    const { value, values, possibleValues = [], mutate } = property
    const { fontFamilies = [], fontsInSameFamily = regularFaceOf } = options
    const offered = [...values, ...possibleValues].map(({ family }) => family).concat(fontFamilies)
    return {
      value: value.family,
      values: values.map(({ family }) => family),
      // Each at the place of its last occurrence.
      possibleValues: [...new Set(offered.reverse())].reverse(),
      mutate:
        mutate &&
        (family => {
          const requested = { ...value, family }
          return mutate(matchingFontFor(requested, fontsInSameFamily(family)) ?? requested)
        }),
    }
  }

const regularFaceOf = (family: string): readonly FontFace[] => [{ family, weight: FontWeight.Regular, italic: false }]
