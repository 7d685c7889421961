/*
 * Times the layout of generated maps, for each size in `TOPIC_COUNTS`: the first figure, and the
 * figure after a change of title or theme. Each row generates its own document when it is
 * measured, so loading the module only builds the list. For changes, `costOfChange` receives a
 * document and a function that makes the next document from the current one and a step number.
 */
import { generateContent } from '../../samples/generated'
import { sheetInThemes } from '../../scripts/gallery/themeSamples'
import { commitSheetPatch } from '../../src/document/repository/patchTransactions'
import { Document } from '../../src/document/views/document'
import { getColorThemeOrderList } from '../../src/themes/builtinThemes'
import { NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../src/themes/defaultThemes'
import { generatedDocument, readContent, sheetOf, withTitle } from '../maps'
import { type Row, TOPIC_COUNTS } from '../row'
import { costOfChange, timeOfFirstFigure, typeInto } from '../sheetLayouts'

/**
 * A size or row without an entry here gets `undefined` as its goal, as the first figure of 5,000
 * topics does.
 */
const GOALS: Readonly<Record<number, { readonly firstFigure?: number; readonly title?: number }>> = {
  1000: { firstFigure: 100, title: 4 },
  5000: { title: 15 },
}

const rows: readonly Row[] = TOPIC_COUNTS.flatMap((count): readonly Row[] => {
  // Types into a topic near the end: `topic-993` of 1,000. The two rows that use it each run it
  // anew and take a different part of the result.
  const typing = async () => costOfChange(await generatedDocument(count), typeInto(`topic-${count - 7}`))
  return [
    {
      name: `${count} topics: first figure`,
      goal: GOALS[count]?.firstFigure,
      measure: async () => timeOfFirstFigure(await generatedDocument(count)),
    },
    {
      name: `${count} topics: figure after a changed title`,
      goal: GOALS[count]?.title,
      measure: async () => (await typing()).time,
    },
    {
      name: `${count} topics: computations for a changed title`,
      unit: '',
      measure: async () => (await typing()).computations,
    },
    {
      name: `${count} topics: figure after a wider central title, which moves all`,
      measure: async () =>
        (
          await costOfChange(await generatedDocument(count), (map, step) =>
            withTitle(map, 'topic-1', 'w'.repeat(1 + (step % 5))),
          )
        ).time,
    },
    { name: `${count} topics: figure after a changed theme`, measure: () => timeOfThemeChange(count) },
  ]
})
export default rows

async function timeOfThemeChange(count: number): Promise<number> {
  const content = generateContent(count)
  const themeIds = getColorThemeOrderList().flatMap(({ idList }) => idList)
  const styles = await Promise.all(
    themeIds.slice(0, 4).map(async id => {
      // A sheet with only an empty root is enough to read a theme's styles from. This happens
      // before the timing, so that the steps below merely apply them.
      const sheet = sheetInThemes(
        { ...content[0], rootTopic: { id: 'a', title: '' } },
        NEW_FILE_DEFAULT_SKELETON_THEME_ID,
        id,
      )
      const { themeStyles, colorThemeId } = sheetOf(await readContent([sheet])).internalElement
      return { themeStyles, colorThemeId }
    }),
  )
  const { time } = await costOfChange(await readContent(content), (map, step) => {
    // Only the theme's two fields are patched; the topics stay as they are. Step 5 takes the
    // second of four themes again.
    const patch = { id: sheetOf(map).id, ...styles[step % styles.length] }
    return new Document(commitSheetPatch(map.internalRepository, patch))
  })
  return time
}
