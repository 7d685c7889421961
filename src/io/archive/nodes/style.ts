import { KorvaNode } from './node'

type StyleValue = string | number | boolean | null | undefined

/** Style properties by `KorvaStyleKey`, in the order in which they were first set. */
export class KorvaStyle extends KorvaNode {
  readonly properties = new Map<string, string>()

  constructor(properties: Readonly<Record<string, StyleValue>> = {}) {
    super()
    for (const [key, value] of Object.entries(properties)) this.setStyle(key, value)
  }

  /** Ignores what is no value: null, undefined, NaN and the empty text. */
  setStyle(key: string, value: StyleValue): void {
    if (value === undefined || value === null || value === '' || Number.isNaN(value)) return
    this.properties.set(key, String(value))
  }

  removeStyle(key: string): void {
    this.properties.delete(key)
  }

  toJSON() {
    return { id: this.id, properties: Object.fromEntries(this.properties) }
  }
}

/** A node that gets a style when the first property is set. */
export class KorvaStyleNode extends KorvaNode {
  style?: KorvaStyle

  setStyle(key: string, value: StyleValue): void {
    this.style ??= new KorvaStyle()
    this.style.setStyle(key, value)
  }

  getStyleJSON() {
    return this.style?.toJSON()
  }
}

/** A sheet's styles by `KorvaThemeStyleKey`. */
export class KorvaTheme extends KorvaNode {
  colorThemeId: string | null = null
  skeletonThemeId: string | null = null
  readonly themeStyles = new Map<string, unknown>()

  setThemeStyle(key: string, value: unknown): void {
    this.themeStyles.set(key, value)
  }

  removeThemeStyle(key: string): void {
    this.themeStyles.delete(key)
  }

  toJSON() {
    return {
      id: this.id,
      colorThemeId: this.colorThemeId || undefined,
      skeletonThemeId: this.skeletonThemeId || undefined,
      ...Object.fromEntries(this.themeStyles),
    }
  }
}
