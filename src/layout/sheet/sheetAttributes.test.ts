/*
 * Checks how the settings of a sheet are read, at two levels. The watermark and texture readers
 * are called directly with extension content, valid or not. The view attributes are taken from a
 * full test layout of a sheet with a single root topic, so they also cover the path from a sheet
 * patch to the figure.
 */
import { describe, expect, it } from 'vitest'
import type { JsonValue } from '../../document/repository/elements'
import type { SheetPatch } from '../../document/repository/patches'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import { rgba } from '../../toolkit/color/rgba'
import { makeTestLayout, sheetOf } from './layoutOnce.fixture'
import { backgroundTextureFromExtension, watermarkFromExtension, watermarkTextOf } from './sheetDecorations'

const extensionOf = (content: JsonValue) => ({ content, resources: [] })

describe('watermark', () => {
  // Content that is no object of a known kind gives null as a whole. A member of a wrong type is
  // dropped by itself: the texts for opacity and density go, while the size of 20 stays.
  it.each<[string, JsonValue, ReturnType<typeof watermarkFromExtension>]>([
    ['a list', [{ kind: 'text' }], null],
    ['an unknown kind', { kind: 'video' }, null],
    [
      'members of a wrong type',
      { kind: 'text', text: 'Draft', opacity: '0.5', density: 'full', fontSize: 20 },
      { kind: 'text', text: 'Draft', fontSize: 20 },
    ],
  ])('reads %s', (_name, content, expected) => {
    expect(watermarkFromExtension(extensionOf(content))).toEqual(expected)
  })

  it('falls back to the font of the sheet and to the defaults', () => {
    // The text is trimmed. The size of -1 and the weight of 2000 are not taken over, and 22 and
    // 400 appear in their place.
    expect(watermarkTextOf({ kind: 'text', text: ' Draft ', fontSize: -1, fontWeight: 2000 }, 'Arial')).toEqual({
      text: 'Draft',
      fontFamily: 'Arial',
      fontSize: 22,
      fontWeight: 400,
    })
    // Blank text gives no watermark at all.
    expect(watermarkTextOf({ kind: 'text', text: ' ' }, null)).toBeNull()
  })

  it('leaves a texture of an unknown style out', () => {
    expect(backgroundTextureFromExtension(extensionOf({ style: 'waves' }))).toBeNull()
    // Here too the unusable color is dropped without losing the style and the opacity.
    expect(backgroundTextureFromExtension(extensionOf({ style: 'dots', opacity: 1, color: 3 }))).toEqual({
      style: 'dots',
      opacity: 1,
    })
  })
})

describe('view attributes of the sheet', () => {
  // Each row gets its own repository and layout, so no stored result passes from one to the next.
  const attributesOf = (patch: Omit<SheetPatch, 'id'>) => {
    const repository = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic: { id: 'root' }, ...patch }] })
    return makeTestLayout().layOut({ sheet: sheetOf(repository) }).viewAttributes
  }

  // Rows list only the attributes they are about, since toMatchObject ignores the others. In a
  // list of colors "none" is passed over, but "green" empties the whole list. In the last row the
  // theme's blue and red win over the sheet's own order. The hexadecimal 20 in the dark fill is
  // 32.
  it.each<[Omit<SheetPatch, 'id'>, Partial<ReturnType<typeof attributesOf>>]>([
    [{}, { isCompactLayoutEnabled: false, originalSheetAppearance: 'light', multiBranchColors: [] }],
    [{ compactLayoutLevel: 'Second' }, { isCompactLayoutEnabled: true }],
    [{ compactLayoutLevel: 'First' }, { isCompactLayoutEnabled: false }],
    [{ fillColor: '#202020' }, { originalSheetAppearance: 'dark', mapBackgroundColor: rgba(32, 32, 32) }],
    [
      { multiLineColors: '#ff0000 none #00ff00' },
      {
        multiBranchColors: [rgba(255, 0, 0), rgba(0, 255, 0)],
        candidateColors: [rgba(255, 0, 0), rgba(0, 255, 0)],
      },
    ],
    [{ multiLineColors: '#ff0000 green' }, { multiBranchColors: [], candidateColors: [] }],
    [
      { multiLineColors: '#ff0000 #0000ff', themeStyles: { map: { multiLineColors: '#0000ff #ff0000' } } },
      { candidateColors: [rgba(0, 0, 255), rgba(255, 0, 0)] },
    ],
  ])('%j', (patch, expected) => {
    expect(attributesOf(patch)).toMatchObject(expected)
  })

  it('blends a translucent background over that of the application', () => {
    // The last two digits of the fill are its alpha. At 00 the red is fully transparent, so the
    // blue of the application is expected unchanged.
    const repository = createRepositoryFromPatch({
      sheets: [{ id: 'sheet', rootTopic: { id: 'root' }, fillColor: '#ff000000' }],
    })
    const figure = makeTestLayout().layOut({ sheet: sheetOf(repository), appBackgroundColor: rgba(0, 0, 255) })
    expect(figure.viewAttributes.mapBlendedBackgroundColor).toEqual(rgba(0, 0, 255))
  })
})
