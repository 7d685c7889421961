/*
 * Saves documents into a map from entry paths to bytes and opens them again, with real encryption
 * wherever a password is given. Tests change the bytes between saving and opening to see how
 * opening and repairing cope with damage, duplicate ids and newer versions. The tables at the end
 * settle which paths may name an entry or a resource, and how a picture's path becomes an address.
 */
import { describe, expect, test } from 'vitest'
import { DocumentBuilder } from '../commands/documentBuilder'
import { deserializeDocumentContent } from '../content/reading/contentReader'
import type { Document } from '../views/document'
import { archiveKorvaDocument, unarchiveKorvaDocument } from './archive'
import { cryptography } from './cryptography'
import { decryptFileEntry, encryptFileEntry } from './encryption'
import { addressOfPicture, isSafeEntryPath, isSafeResourcePath } from './entryPaths'
import { fixKorvaFile } from './repair'

type Archive = Map<string, Uint8Array>
const bytesOf = (text: string) => new TextEncoder().encode(text)
const textOf = (bytes: Uint8Array | undefined) => new TextDecoder().decode(bytes)

/**
 * A missing entry throws. Opening survives that for the cache alone, which is optional; for the
 * content or the metadata it fails.
 */
const readingWith = (archive: Archive, password?: string) => async (entry: Parameters<typeof decryptFileEntry>[1]) => {
  const bytes = archive.get(entry.path)
  if (!bytes) throw new Error(`No entry ${entry.path}`)
  return textOf(await decryptFileEntry(cryptography, entry, bytes, { password }))
}
const writingTo =
  (archive: Archive, password?: string) => async (entry: Parameters<typeof encryptFileEntry>[1], text: string) => {
    // Encrypting notes its parameters on `entry` itself, and the archiving code copies them into
    // the manifest once this callback is done. Handing over a copy of `entry` would lose them, and
    // nothing could be decrypted later.
    archive.set(entry.path, await encryptFileEntry(cryptography, entry, bytesOf(text), { password }))
  }

const topic = (id: string, further: object = {}) => ({ id, title: id, ...further })
const documentOf = (sheet: object, metadata: object = {}): Document =>
  deserializeDocumentContent([{ id: 'sheet', ...sheet }], metadata, null)

async function save(document: Document, password?: string, options = {}): Promise<Archive> {
  const archive: Archive = new Map()
  const copyResource = async (entry: Parameters<typeof encryptFileEntry>[1]) => {
    archive.set(entry.path, await encryptFileEntry(cryptography, entry, bytesOf('picture'), { password }))
  }
  await archiveKorvaDocument(document, writingTo(archive, password), copyResource, options)
  return archive
}

const open = (archive: Archive, password?: string, others: string[] = []) =>
  unarchiveKorvaDocument(readingWith(archive, password), async entry => void others.push(entry.path))

test('a plain archive holds its entries in order and opens again', async () => {
  const image = { src: 'zuq:resources/a.png' }
  const archive = await save(documentOf({ rootTopic: topic('root', { image }) }))
  // A map keeps the order of insertion, so the keys show the order of writing. The manifest has to
  // follow the entries that it describes, because each write may add to its description.
  expect([...archive.keys()]).toEqual([
    'content.json',
    'metadata.json',
    'resources/a.png',
    'manifest.json',
    'content.xml',
  ])
  expect(JSON.parse(textOf(archive.get('manifest.json')))).toEqual({
    'file-entries': { 'content.json': {}, 'metadata.json': {}, 'resources/a.png': {} },
  })
  const others: string[] = []
  expect((await open(archive, undefined, others)).sheets[0]?.rootTopic.imageSource).toBe('zuq:resources/a.png')
  expect(others).toEqual(['resources/a.png'])
})

describe('an archive with a password', () => {
  // Both children have the same id: a plain opening fails on that, and a repair has to keep both
  // topics.
  const root = topic('root', { children: { attached: [topic('child'), topic('child')] } })

  test('opens with it alone, and tells its hint', async () => {
    const archive = await save(documentOf({ rootTopic: topic('root') }), 'pässword', { passwordHint: 'the usual' })
    expect(textOf(archive.get('content.json'))).not.toContain('root')
    expect((await open(archive, 'pässword')).sheets[0]?.rootTopic.title).toBe('root')
    const wrong = { name: 'WrongPasswordError', passwordHint: 'the usual' }
    // The hint can be told without the right password because the manifest that holds it is never
    // encrypted. Giving no password at all ends in the same error as a wrong one.
    await expect(open(archive, 'password')).rejects.toMatchObject(wrong)
    await expect(open(archive)).rejects.toMatchObject(wrong)
  })

  test('never keeps anybody waiting for a key that a damaged manifest asks for', async () => {
    const archive = await save(documentOf({ rootTopic: topic('root') }), 'secret')
    const manifest = textOf(archive.get('manifest.json'))
    for (const damage of ['"iteration-count":1e15', '"iteration-count":1024,"size":1e9']) {
      // The password is right here, so opening would succeed if the replacement found nothing to
      // damage. The refusal appears as a wrong password because the content entry is encrypted.
      archive.set('manifest.json', bytesOf(manifest.replaceAll('"iteration-count":1024', damage)))
      await expect(open(archive, 'secret')).rejects.toThrow('Wrong password')
    }
  })

  test('still opens after a repair, which encrypts with a fresh salt', async () => {
    const archive = await save(documentOf({ rootTopic: topic('root') }), 'secret')
    const manifest = JSON.parse(textOf(archive.get('manifest.json')))
    const entry = { path: 'content.json', encryptable: true }
    archive.set(
      'content.json',
      await encryptFileEntry(cryptography, entry, bytesOf(JSON.stringify([{ id: 'sheet', rootTopic: root }])), {
        password: 'secret',
      }),
    )
    // `encryptFileEntry` has added these two to `entry`, which its declared type doesn't show.
    const { keyDerivationSalt: salt, keyDerivationIV: iv } = entry as {
      keyDerivationSalt?: string
      keyDerivationIV?: string
    }
    // Without the new salt and IV in the manifest, the replaced content could not be decrypted,
    // and the repair below would have nothing to read. With them, the opening fails over the
    // duplicate ids, though it still blames the password.
    Object.assign(manifest['file-entries']['content.json']['encryption-data'], { salt, iv })
    archive.set('manifest.json', bytesOf(JSON.stringify(manifest)))
    await expect(open(archive, 'secret')).rejects.toThrow('Wrong password')

    // The repair reads from `archive` and writes into this copy, so entries that it doesn't write
    // stay available. The copy opens only if its manifest has received the salt of the newly
    // encrypted content.
    const repaired: Archive = new Map(archive)
    await fixKorvaFile(
      readingWith(archive, 'secret'),
      async () => {},
      writingTo(repaired, 'secret'),
      async () => {},
    )
    expect((await open(repaired, 'secret')).sheets[0]?.rootTopic.children).toHaveLength(2)
  })
})

test('repairing a plain archive writes the manifest exactly as it was', async () => {
  // The uneven spacing is deliberate: parsing this text and writing it anew would change it, and
  // the comparison below would notice. The path with `..` must stay in the manifest but reach
  // neither callback.
  const manifest = '{ "file-entries": {"content.json": {}, "metadata.json":{}, "../../evil": {}, "a.bin": {}} }'
  const archive: Archive = new Map([
    ['manifest.json', bytesOf(manifest)],
    ['metadata.json', bytesOf('{ "a" : "b" }')],
    ['content.json', bytesOf(JSON.stringify([{ id: 's', rootTopic: topic('s') }]))],
  ])
  const others: string[] = []
  const repaired: Archive = new Map()
  const note = async ({ path }: { path: string }) => void others.push(path)
  await fixKorvaFile(readingWith(archive), note, writingTo(repaired), note)
  expect(textOf(repaired.get('manifest.json'))).toBe(manifest)
  expect(textOf(repaired.get('metadata.json'))).toBe('{ "a" : "b" }')
  // `note` serves as both callbacks for further entries, hence `a.bin` appears twice, and
  // `../../evil` not once.
  expect(others).toEqual(['a.bin', 'a.bin'])
  const [sheet] = JSON.parse(textOf(repaired.get('content.json')))
  expect(sheet.id).toBe('s')
  expect(sheet.rootTopic.id).not.toBe('s')
})

test('data structures of newer versions are refused, unless the caller insists', async () => {
  const archive = await save(documentOf({ rootTopic: topic('root') }))
  // In a plain archive the bytes can be swapped without touching the manifest. The version error
  // also comes through unchanged only because the content is not encrypted; otherwise it would
  // turn into a `WrongPasswordError`.
  archive.set('metadata.json', bytesOf('{"dataStructureVersion":"4"}'))
  await expect(open(archive)).rejects.toMatchObject({
    name: 'UnsupportedDataStructureError',
    dataStructureVersion: '4',
  })
  const insisting = unarchiveKorvaDocument(readingWith(archive), async () => {}, { skipsDataStructureCheck: true })
  expect((await insisting).sheets).toHaveLength(1)
})

test('a document made here is stamped with the current version', () => {
  expect(new DocumentBuilder().build().metadataFor('dataStructureVersion')).toBe('3')
})

// Paths are judged as they read after percent-decoding: `a/%2E%2e/b` counts as `a/../b`, and
// `%63ontent%2Ejson` as `content.json`. A resource must also not take the name of one of the
// archive's own texts, whatever the case of its letters.
test.each([
  ['resources/a.png', true, true],
  ['a b/ü.png', true, true],
  ['Content.json', true, false],
  ['content.xml', true, false],
  ['%63ontent%2Ejson', true, false],
  ['../a', false, false],
  ['a/%2E%2e/b', false, false],
  ['a\\b', false, false],
  ['a%5Cb', false, false],
  ['/a', false, false],
  ['a//b', false, false],
  ['C:a', false, false],
  ['C%3Aa', false, false],
  ['', false, false],
])('%s may be an entry: %s, a resource: %s', (path, entry, resource) => {
  expect(isSafeEntryPath(path)).toBe(entry)
  expect(isSafeResourcePath(path)).toBe(resource)
})

// In a path of the archive, `?` and `#` would begin a query or a fragment, so they are escaped, as
// is a `%` that starts no escape: `100% a` becomes `100%25 a`. An existing `%20` isn't escaped
// twice, and a web address keeps its query and fragment.
test.each([
  ['zuq/resources/ü b.png', 'zuq/resources/ü b.png'],
  ['zuq/resources/100% a?b#c.png', 'zuq/resources/100%25 a%3Fb%23c.png'],
  ['zuq/resources/a%20b.png', 'zuq/resources/a%20b.png'],
  ['https://example.com/a?b#c', 'https://example.com/a?b#c'],
])('the picture %s is loaded from %s', (source, address) => {
  expect(addressOfPicture(source)).toBe(address)
})
