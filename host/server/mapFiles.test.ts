/*
 * Opens and saves maps as real files: samples come from the repository, and saved maps go to a
 * temporary folder that lasts as long as the tests. Some tests save a map and open it again,
 * others pack an archive by hand, spoil one thing in it and upload it. All share the one folder,
 * so a test that saves uses a map name of its own.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { crc32 } from 'node:zlib'
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { archiveEntriesOf, type MapFolders, openMap, openUploadedMap, saveMap } from './mapFiles'

let folders: MapFolders
beforeAll(() => {
  const maps = mkdtempSync(join(tmpdir(), 'maps-'))
  folders = { samples: fileURLToPath(new URL('../../samples', import.meta.url)), maps }
})
afterAll(() => rmSync(folders.maps, { recursive: true, force: true }))

const picture = 'resources/landscape.svg'
/**
 * A missing picture gives an empty text, so a check for its content fails instead of throwing.
 */
const pictureOf = (entries: ReadonlyMap<string, Uint8Array>) => strFromU8(entries.get(picture) ?? new Uint8Array())
const titlesOf = (content: string) => JSON.parse(content).map(({ title }: { title: string }) => title)

test('a map with a password opens, is saved with it, and opens again', async () => {
  const sample = await openMap(folders, 'samples', 'elements', null)
  await saveMap(folders, 'Secret', sample.texts, { ...sample, password: 'pass wörd', passwordHint: 'the usual one' })
  // The archive itself unpacks without the password; it is the entries in it that have to be
  // unreadable.
  const packed = unzipSync(readFileSync(join(folders.maps, 'Secret.korva')))
  expect(strFromU8(packed['content.json']!)).not.toContain('title')
  expect(strFromU8(packed[picture]!)).not.toContain('svg')

  await expect(openMap(folders, 'maps', 'Secret', '')).rejects.toThrow('needs its password (the usual one)')
  await expect(openMap(folders, 'maps', 'Secret', 'wrong')).rejects.toThrow('Wrong password')
  const opened = await openMap(folders, 'maps', 'Secret', 'pass wörd')
  expect(pictureOf(opened.entries)).toContain('svg')

  const [sheet, ...others] = JSON.parse(opened.texts.content)
  const content = JSON.stringify([{ ...sheet, title: 'changed' }, ...others])
  // The opened map is passed on as it is, so its password and hint must have come along from
  // opening. Nobody types them again for a save.
  await saveMap(folders, 'Secret', { ...opened.texts, content }, opened)
  await expect(openMap(folders, 'maps', 'Secret', '')).rejects.toThrow('needs its password (the usual one)')
  const reopened = await openMap(folders, 'maps', 'Secret', 'pass wörd')
  expect(titlesOf(reopened.texts.content)[0]).toBe('changed')
  expect(pictureOf(reopened.entries)).toBe(pictureOf(sample.entries))
})

test('a map of which a picture cannot be decrypted is refused whole', async () => {
  const { entries, texts } = await openMap(folders, 'samples', 'elements', null)
  const password = 'secret'
  const files = await archiveEntriesOf(texts, entries, { password })
  // Copies the entries at each call and swaps the picture in the copy. A later change to the files
  // themselves therefore shows in the next archive.
  const archiveWith = (bytes: Uint8Array) => zipSync(Object.fromEntries(new Map(files).set(picture, bytes)))
  const whole = files.get(picture)!
  // Proves that the archive opens when untouched, so the refusals below come from what was
  // changed.
  await expect(openUploadedMap(archiveWith(whole), password)).resolves.toBeDefined()
  await expect(openUploadedMap(archiveWith(whole.subarray(1)), password)).rejects.toThrow('corrupted file')
  // Of one picture alone.
  const manifest = strFromU8(files.get('manifest.json')!).replace(/"salt"(?!.*"salt")/, '"pepper"')
  // The pattern takes a salt that no other follows on its line, and replaces just that one. The
  // picture's bytes are whole this time; only what the manifest says about it is wrong.
  files.set('manifest.json', strToU8(manifest))
  await expect(openUploadedMap(archiveWith(whole), password)).rejects.toThrow('corrupted file')
})

test('a changed file is told of, though its new checksum stands in another file', async () => {
  const { entries } = await openMap(folders, 'samples', 'plain', null)
  const checksum = Buffer.alloc(4)
  // Zip archives store checksums with the lowest byte first, so these four bytes look just like
  // the checksum that the changed file would need. Finding them somewhere in the archive must not
  // count as a match.
  checksum.writeUInt32LE(crc32('changed'))
  const files = { ...Object.fromEntries(entries), 'resources/a': strToU8('written'), 'resources/b': checksum }
  // Level 0 stores the files uncompressed, so that the text can be found and overwritten in place.
  const whole = Buffer.from(zipSync(files, { level: 0 }))
  const changed = Buffer.from(whole)
  // Both words have seven letters, so nothing in the archive moves. The checksum recorded for the
  // file still belongs to the old text.
  changed.write('changed', changed.indexOf('written'))
  const opened = await Promise.all([whole, changed].map(bytes => openUploadedMap(bytes, '')))
  expect(opened.map(({ isDamaged }) => isDamaged)).toEqual([false, true])
})

test('content that would keep the server busy is refused, also where the manifest leaves it out', async () => {
  // A million brackets pack into a tiny archive, so its own size gives no warning. The empty
  // manifest lists no file, and the limit has to hold without its help.
  const files = { 'manifest.json': '{}', 'metadata.json': '{}', 'content.json': '['.repeat(1e6) }
  const archive = zipSync(Object.fromEntries(Object.entries(files).map(([path, text]) => [path, strToU8(text)])))
  await expect(openUploadedMap(archive, '')).rejects.toThrow('too large')
})

test('a map with a huge file that is blank opens again after it was saved', async () => {
  const sample = await openMap(folders, 'samples', 'elements', null)
  // 101 MiB of zeros, which deflate shrinks to about a thousandth. Limits on what an archive may
  // unpack to must still let through what saveMap wrote itself.
  const blank = new Uint8Array(101 * 2 ** 20)
  await saveMap(folders, 'Blank', sample.texts, { ...sample, entries: new Map([[picture, blank]]) })
  const { entries } = await openMap(folders, 'maps', 'Blank', '')
  expect(entries.get(picture)?.length).toBe(blank.length)
})

test('a map may have any name that files have, such as that of a second download', async () => {
  const { texts } = await openMap(folders, 'samples', 'plain', null)
  const name = "Anna's plan – part 2, new (1)"
  await saveMap(folders, name, texts, null)
  await expect(openMap(folders, 'maps', name, '')).resolves.toBeDefined()
})

test('saves that run at the same time leave a whole map', async () => {
  const maps = await Promise.all(['1000 topics', 'plain'].map(name => openMap(folders, 'samples', name, null)))
  // Both write to the same name, and either may finish last. So the test asks only that the result
  // opens, which a mixture of the two would not.
  await Promise.all(maps.map(map => saveMap(folders, 'Busy', map.texts, map)))
  await expect(openMap(folders, 'maps', 'Busy', '')).resolves.toBeDefined()
})

// The last two aren't strings. As not all rows are arrays, vitest hands over ['plain'] whole;
// turned into text it would be the name of a real sample, so the type has to be checked as well.
test.each(['../../plain', '..', 'a/../../plain', '/etc/passwd', 'a\\b', '.hidden', 'a\0b', '', null, ['plain']])(
  'a name that could lead out of the folders is refused: %j',
  async name => {
    const { texts } = await openMap(folders, 'samples', 'plain', null)
    const before = readdirSync(folders.maps)
    for (const folder of ['samples', 'maps']) {
      await expect(openMap(folders, folder, name, null)).rejects.toThrow('Names of maps')
    }
    await expect(saveMap(folders, name, texts, null)).rejects.toThrow('Names of maps')
    // A refused save must leave nothing behind, not even a file under another name.
    expect(readdirSync(folders.maps)).toEqual(before)
  },
)
