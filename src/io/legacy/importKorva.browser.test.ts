/*
 * Runs whole archives through `importKorva` and looks at the archive that comes out. Most inputs
 * are small legacy archives built from XML strings, while the last group writes current ones with
 * the program's own archiving code. `imported` is the common path: it imports, unpacks and opens
 * the result again, so that tests can compare the raw JSON, the sheet's nodes and the files.
 * Damaged, encrypted or oversized input goes the same way and is judged by its error message.
 */
import { zipSync } from 'fflate'
import { describe, expect, test } from 'vitest'
import {
  attached,
  type LegacyEntries,
  legacyArchiveOf,
  legacyContentOf,
  workshopEntries,
} from '../../../samples/legacyArchive'
import { archiveKorvaDocument } from '../../document/archive/archive'
import { cryptography } from '../../document/archive/cryptography'
import { encryptFileEntry } from '../../document/archive/encryption'
import { legacyContent } from '../../document/archive/legacyContent'
import { KORVA_PATH_MANIFEST, KORVA_PATH_STYLES } from '../archive/vocabulary/entryNames'
import { bytesOf, openZip, packZip, textOf, unarchiveKorvaFileWithoutResources } from '../archive/zip'
import { sheetOf, topic } from '../sheets.fixture'
import { importKorva, unpackImportedMap } from './importKorva'

/**
 * The entries are spread last, so a test can add companions and attachments, or replace the
 * content itself.
 */
const withRoot = (root: string, entries: LegacyEntries = {}) =>
  legacyArchiveOf({ 'content.xml': legacyContentOf(`<sheet>${root}</sheet>`), ...entries })

/**
 * Takes a promise too, so that a test can pass an archive still being built. The result is read in
 * two ways: the JSON shows what was stored, the sheet what the document makes of it. Both are the
 * first sheet only.
 */
async function imported(archive: Uint8Array | Promise<Uint8Array>, password?: string) {
  const result = await importKorva(await archive, { password })
  const { content, resources } = unpackImportedMap(result)
  const [sheet] = (await unarchiveKorvaFileWithoutResources(openZip(result))).sheets
  return { json: JSON.parse(content)[0], sheet: sheet!, resources }
}

// All three must give the same map. The plain archive is opened with a password as well, which
// must do no harm.
test.each([
  ['plain', {}],
  ['under the old key derivation', { password: 'pä', keyDerivation: 'PKCS12' }],
  ['under the current one', { password: 'pä', keyDerivation: 'PBKDF2WithHmacSHA512' }],
] as const)('a legacy archive opens %s', async (_, encryption) => {
  const { sheet, json, resources } = await imported(legacyArchiveOf(workshopEntries, encryption), 'pä')
  // Imported files are named by digest, so a reference is followed to its file and the text
  // compared, not the name.
  const fileAt = (reference?: string | null) =>
    textOf(resources.find(({ name }) => reference === `zuq:resources/${name}`)!.bytes)
  const [steps, bowl, prices] = sheet.rootTopic.children
  expect(sheet).toMatchObject({
    title: 'Map',
    fillColor: '#2b2622',
    relationships: [{ title: 'then', lineColor: '#e0a47c' }],
  })
  expect(sheet.rootTopic).toMatchObject({
    boundaries: [{ title: 'By hand', lineColor: '#e0a47c' }],
    summaries: [{ rangeStart: 1, topic: { title: 'On Saturday' } }],
    detachedChildren: [{ position: { x: 0, y: 220 } }],
  })
  expect(steps).toMatchObject({
    fillColor: '#b5562f',
    children: [{ numberingPattern: 'numeral-roman' }, { numberingIndex: 1 }],
  })
  expect(bowl).toMatchObject({ labels: ['first piece'], markers: ['priority-1', 'kiln'], imageWidth: 60 })
  // A picture, a linked file and a marker's image reach the archive by different routes, and each
  // must lead to the bytes of its source entry.
  expect([bowl?.imageSource, prices?.href, sheet.customMarkerDescriptionFor('kiln')?.resource].map(fileAt)).toEqual(
    ['attachments/bowl.svg', 'attachments/prices.txt', 'markers/kiln.svg'].map(path => workshopEntries[path]),
  )
  expect(json.theme.mainTopic).toMatchObject({ type: 'topic', properties: { 'svg:fill': '#f2e3cf' } })
  expect(json.rootTopic.children.attached[1].comments).toEqual([
    { creationTime: 1.7e12, author: 'Ida', content: 'Blue glaze?' },
  ])
  expect(sheet.rootTopic.notes).toEqual({
    text: 'Bring old clothes & a towel.\nHow to get there',
    html: expect.stringMatching(/bold;">old clothes<.*<a href="https:\/\/example.com\/way">/),
  })
})

test('no text is lost to a missing style or id, a forbidden character, or styles that break off', async () => {
  const notes = '<notes><html><xhtml:p>a<other/><xhtml:span style-id="gone">b</xhtml:span></xhtml:p></html></notes>'
  // The text ends inside the second style. The first one is complete and must still count, which
  // the line width of 3 proves.
  const styles = '<vorl-styles><style id="s"><topic-properties line-width="3"/></style><style id='
  // Character 8 is forbidden in XML and has to vanish without failing the content, while the
  // carriage return and line feed together become one line break: the title reads c, a line break,
  // d.
  const root = `<topic id="r" style-id="s">${notes}${attached('<topic><title>c&#8;&#13;&#10;d</title></topic>')}</topic>`
  const { sheet, json } = await imported(withRoot(root, { [KORVA_PATH_STYLES]: styles }))
  expect(sheet.title).toBe('Missing Sheet Title')
  expect(sheet.rootTopic).toMatchObject({ lineWidth: '3', notes: { text: 'ab' }, children: [{ title: 'c\nd' }] })
  // The unknown element leaves a null in its place among the spans, and the span whose style is
  // gone keeps its text without a style.
  expect(json.rootTopic.notes.html.content.paragraphs).toEqual([
    { spans: [{ text: 'a' }, null, { text: 'b' }], style: {} },
  ])
})

test('a link in a note keeps its words beside the file, and only a picture is shown', async () => {
  // Five cases: a file with words, a picture with words, a picture without, a file without, and a
  // file that the archive doesn't hold.
  const links = ['plan.pdf">the <other/>plan', 'kiln.png">the kiln', 'kiln.png">', 'plan.pdf">', 'gone.pdf">gone'].map(
    link => `<xhtml:a xlink:href="zuq:attachments/${link}</xhtml:a>`,
  )
  const notes = `<notes><html><xhtml:p>${links.join('')}</xhtml:p></html></notes>`
  const files = { 'attachments/plan.pdf': 'plan', 'attachments/kiln.png': 'kiln' }
  const { sheet, resources } = await imported(withRoot(`<topic>${notes}</topic>`, files))
  const [plan, kiln] = ['.pdf', '.png'].map(ending => resources.find(({ name }) => name.endsWith(ending))?.name)
  // Wrappers and the resource prefix are removed, so that only links, pictures and words are
  // compared.
  const html = sheet.rootTopic.notes?.html?.replace(/<\/?(span|div)>/g, '').replaceAll('zuq:resources/', '')
  // A picture follows the words of its link, or stands alone without a link if there are none. A
  // file without words shows its old name, and the missing one keeps its words in a link that
  // leads nowhere.
  expect(html).toBe(
    `<a href="${plan}">the plan</a><a href="${kiln}">the kiln<img src="${kiln}"></a><img src="${kiln}">` +
      `<a href="${plan}">plan.pdf</a><a>gone</a>`,
  )
})

test("a caller's own decryption needs no password", async () => {
  const entries: string[] = []
  // It answers from the unencrypted entries and notes each path it is asked for. The archive is
  // really encrypted and no password is passed, so the import can succeed only by way of this
  // function.
  const decrypt = (_: Uint8Array, { path }: { path: string }) => {
    entries.push(path)
    return bytesOf(workshopEntries[path] ?? '')
  }
  const archive = await legacyArchiveOf(workshopEntries, { password: 'right' })
  const { content } = unpackImportedMap(await importKorva(archive, { decrypt }))
  expect(JSON.parse(content)[0].title).toBe('Map')
  // Attachments have to pass through the caller's function too, not just the content.
  expect(entries).toContain('attachments/bowl.svg')
})

test('files are named by their bytes, and only by names that are safe on a disk', async () => {
  // Two files have the same bytes. The dot in "a.b/one" belongs to the folder and must not become
  // an ending, and the last file's ending holds a backslash.
  const files = { 'a.b/one': 'same', 'a/two': 'same', 'a/three.x\\y': 'other' }
  const links = [...Object.keys(files), 'missing'].map(path => `<topic xlink:href="zuq:${path}"/>`)
  const { sheet, resources } = await imported(withRoot(`<topic>${attached(...links)}</topic>`, files))
  // One name is left of three files: the equal ones share a digest, and unpacking leaves out the
  // one with the backslash. The 64 hexadecimal digits are a SHA-256 digest without an ending.
  expect(resources.map(({ name }) => name)).toEqual([expect.stringMatching(/^[0-9a-f]{64}$/)])
  // The third link is skipped here, as only the equal files and the missing one are compared.
  const [one, two, , missing] = sheet.rootTopic.children.map(({ href }) => href)
  expect([one, two, missing]).toEqual([`zuq:resources/${resources[0]?.name}`, one, null])
})

test('the warning that our own archives hold for old programs is a legacy map', async () => {
  const { sheet, json } = await imported(legacyArchiveOf({ 'content.xml': legacyContent }))
  expect(sheet.rootTopic.children.map(({ children }) => children.length)).toEqual([1, 1, 1, 1, 1, 1, 1])
  expect(json.rootTopic.extensions).toEqual([
    { provider: 'org.korva.ui.map.unbalanced', content: [{ name: 'right-number', content: '-1' }] },
  ])
})

const encrypted = () => legacyArchiveOf(workshopEntries, { password: 'right' })
/**
 * A negative end counts from the back, so -400 takes the last 400 bytes away.
 */
const cutAt = async (path: string, end: number) => {
  const zip = openZip(await legacyArchiveOf(workshopEntries))
  // The cut entry comes after the whole one of the same path, and the case relies on the later one
  // counting.
  return packZip([...zip, [path, zip.get(path)!.slice(0, end)]])
}
/**
 * The declaration goes before content that is otherwise valid, so only the declaration can be the
 * reason for a failure.
 */
const declaring = (declaration: string) =>
  legacyArchiveOf({ 'content.xml': `<!DOCTYPE a [${declaration}]>${legacyContentOf('<sheet><topic/></sheet>')}` })

// Archives are given as functions, so that each is built only when its case runs; one of them
// holds three million elements. A wrong password may show at different points, depending on the
// bytes it yields, hence the three possible messages.
test.each([
  ['a wrong password', encrypted, 'wrong', /padding|password wrong|decrypt/],
  ['no password', encrypted, undefined, /needs a password/],
  ['content that breaks off', () => cutAt('content.xml', -400), undefined, /content is damaged/],
  ['a manifest that breaks off', () => cutAt(KORVA_PATH_MANIFEST, -60), undefined, /manifest is damaged/],
  ['content of more elements than any map has', () => withRoot('<a/>'.repeat(3e6)), undefined, /too large/],
  ['a sheet without a topic', () => withRoot(''), undefined, /no topic/],
  ['content that declares what to repeat', () => declaring('<!ENTITY a "<b/>">'), undefined, /too large/],
  ['content in namespaces in namespaces', () => withRoot('<a xmlns="a">'.repeat(3000)), undefined, /too large/],
  ['content that declares attributes', () => declaring('<!ATTLIST b c CDATA "d">'), undefined, /too large/],
  ['an archive of something else', async () => zipSync({ a: bytesOf('') }), undefined, /no map/],
])('%s fails', async (_, archive, password, reason) => {
  // An error becomes its text here, as does a rejection with a bare string. An import that
  // succeeds by mistake gives an object, which fails the match.
  expect(await imported(archive(), password).catch(String)).toMatch(reason)
})

describe('an archive of the current layout', () => {
  // Only entries whose path is picked by `isSecret` are encrypted with the password "right". This
  // allows archives that are encrypted in part.
  async function withEncrypted(isSecret: (path: string) => boolean): Promise<Uint8Array> {
    const { ownerDocument } = await sheetOf(topic('root', { image: { src: 'zuq:resources/a.png' } }))
    const entries: [string, Uint8Array][] = []
    // An entry written without a text gets "picture", the bytes that the first test expects in
    // a.png.
    const write = async (entry: { path: string; encryptable: boolean }, text = 'picture') => {
      const password = isSecret(entry.path) ? 'right' : ''
      entries.push([entry.path, await encryptFileEntry(cryptography, entry, bytesOf(text), { password })])
    }
    // Both callbacks are the same function, so everything lands in one list, ready to be packed.
    await archiveKorvaDocument(ownerDocument, write, write)
    return packZip(entries)
  }

  test('comes back decrypted, with its files', async () => {
    const { sheet, resources } = await imported(
      withEncrypted(() => true),
      'right',
    )
    // Unlike files from a legacy archive, this one keeps its name.
    expect([sheet.rootTopic.title, resources]).toEqual(['root', [{ name: 'a.png', bytes: bytesOf('picture') }]])
  })

  test('fails without its password even when only a file is encrypted', async () => {
    // The content could be read here, but one encrypted picture is enough for the import to ask
    // for a password.
    await expect(imported(withEncrypted(path => path.endsWith('.png')))).rejects.toThrow('needs a password')
  })
})
