/*
 * Tests the writing and reading of archives. Built documents are opened again and compared entry
 * by entry, and the size limit is tested with zips whose directory claims more than they hold. Key
 * derivation is held against values from OpenSSL, so these tests don't depend on the code under
 * test for their expectations. The rest covers the conversion of old numbering and the removal of
 * references to absent files.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js'
import { zipSync } from 'fflate'
import { describe, expect, test } from 'vitest'
import { cryptography } from '../../document/archive/cryptography'
import { KorvaBuilder } from './builder'
import { allTopicsWithin, fixZuqResourceUrls } from './contentJson'
import { decrypt, generateFileEntry, generateOldKey } from './decryption'
import { validateNumberingAttributesForKorva8Document } from './legacyNumbering'
import { KorvaRelationship } from './nodes/sheet'
import { KorvaImage, KorvaTopic } from './nodes/topic'
import { arraybufferToJSON, bytesOf, openZip, textOf, unarchiveKorvaFileWithoutResources } from './zip'

describe('the builder', () => {
  test('writes an archive that the document reads, with each file once and in the order of the tree', async () => {
    const builder = new KorvaBuilder()
    const sheet = builder.content.createSheet()
    // The floating topic is added before the attached ones, yet its image is expected after
    // theirs. The order of the files thus follows the tree and not the order of the calls.
    const floating = sheet.addFloatingTopic(new KorvaTopic())
    const [first, second] = [1, 2].map(() => sheet.rootTopic.addAttachedTopic(new KorvaTopic()))
    // The two names probe how an extension is found. In the first only what follows the last dot
    // counts, with its case kept; in the second the file name starts with its only dot, and the
    // path gets no extension.
    const [shared, hidden] = ['a.b/c.d.PNG', 'a.b/.png'].map(name => new KorvaImage(name, async () => name))
    floating.image = hidden
    // Two topics share one image object, which must end up as a single file.
    first!.image = second!.image = shared
    first!.setStyle('fo:font-size', 12)
    first!.setStyle('fo:color', '')
    sheet.addRelationship(new KorvaRelationship(first!.id, floating.id, 'why'))

    const bytes = await builder.build()
    const zip = openZip(bytes)
    const paths = [`resources/${shared!.file!.id}.PNG`, `resources/${hidden!.file!.id}`]
    const names = ['metadata.json', 'content.xml', ...paths, 'content.json', 'manifest.json']
    expect([...zip.keys()]).toEqual(names)
    // Compared as text, so the order of the entries counts too. The manifest lists itself as well.
    expect(textOf(zip.get('manifest.json')!)).toBe(`{"file-entries":{${names.map(name => `"${name}":{}`)}}}`)
    expect(arraybufferToJSON(zip.get('metadata.json')!)).toMatchObject({ activeSheetId: sheet.id })
    const [read] = (await unarchiveKorvaFileWithoutResources(openZip(bytes))).sheets
    // What comes back isn't quite what was set: the path has gained a scheme, and the font size
    // has become a string.
    expect(read!.rootTopic.children[0]).toMatchObject({
      imageSource: `zuq:${paths[0]}`,
      fontSize: '12',
      textColor: null,
    })
    expect(read!.relationships.map(({ title }) => title)).toEqual(['why'])
  })

  test('packs static data as it is, but for the stock title of sheets', async () => {
    // The two titles differ only in case, and only the lower-case one is replaced.
    const sheets = [{ title: 'sheet' }, { title: 'Sheet' }]
    const data = { sheets, metadata: { a: 1 }, cache: [], manifest: { resources: new Map([['resources/a', 'ä']]) } }
    const zip = openZip(await KorvaBuilder.buildFromStaticData(data).build())
    const texts = ['content.json', 'metadata.json', 'cache.json', 'resources/a'].map(path => textOf(zip.get(path)!))
    expect(texts).toEqual(['[{"title":"Map"},{"title":"Sheet"}]', '{"a":1}', '[]', 'ä'])
  })
})

/**
 * Builds a zip of `size` bytes with one entry of a single byte, whose directory claims that it
 * unpacks to `unpackedSize`. The head of a real archive stays at the start, its directory goes to
 * the very end, and the space between is left as zeros.
 */
function zipThatSays(unpackedSize: number, size: number): Uint8Array {
  const small = zipSync({ 'resources/a': bytesOf('a') }, { level: 0 })
  // The signature of a central directory header. From here to the end of the array come that
  // header and the closing record.
  const start = Buffer.from(small).indexOf('PK\x01\x02')
  const directory = small.subarray(start)
  // `directory` is a view on the same memory, so what is written through here shows up in it as
  // well. It has to be written before the copying below.
  const view = new DataView(small.buffer)
  // The uncompressed size is 24 bytes into the header, little-endian. Fractions, as in 1.2 * 2 **
  // 30, are cut off.
  view.setUint32(start + 24, unpackedSize, true)
  // The closing record is 22 bytes long without a comment and holds the offset of the directory at
  // byte 16, which is 6 before the end. It must name the new place, or the directory wouldn't be
  // found.
  view.setUint32(small.length - 6, size - directory.length, true)
  const zip = new Uint8Array(size)
  zip.set(small)
  zip.set(directory, size - directory.length)
  return zip
}

// Each case passes by one of the two limits alone. The first is far more than twice its size but
// no more than a gigabyte; the second is above a gigabyte, but 1.2 is less than twice 0.65.
test.each([
  ['a blank plan', 2 ** 30, 2 ** 20],
  ['many photos', 1.2 * 2 ** 30, 0.65 * 2 ** 30],
])('a zip opens that unpacks to as much as a map with %s', (_, unpackedSize, size) => {
  expect(openZip(zipThatSays(unpackedSize, size)).size).toBe(1)
})

test('a zip that says it unpacks to more than a gigabyte and twice its size is refused', () => {
  // Above both limits: 1.1 gigabytes are claimed, and twice the size is just 1.
  const zip = zipThatSays(1.1 * 2 ** 30, 2 ** 29)
  expect(() => openZip(zip)).toThrow('too large')
  // As after a download that broke off.
  expect(() => openZip(zip.subarray(0, 99))).toThrow('damaged')
})

describe('decryption', () => {
  const salt = hexToBytes('0102030405060708')

  // openssl kdf -keylen … -kdfopt digest:MD5 -kdfopt id:1 -kdfopt hexpass:… -kdfopt hexsalt:… -kdfopt iter:… PKCS12KDF
  test.each([
    ['secret', 1024, 'f456a3fc78bfba22c09d4b8969b48ae6'],
    ['pässwört密', 3, '22f2c2876c74eab5853e7fcc417447c11b89f10f780e142a0e41ff9c528a3158'],
    ['x'.repeat(40), 1, '79a9bfc4d36ee7dfba4fa1117db7594ee674dd02ba7d371c'],
  ])('the old key of %s is the one that OpenSSL derives', async (password, iterations, key) => {
    // The expected key is in hex, with 8 digits for 32 bits, so the length is passed in words: 32
    // digits make 4, 64 make 8 and 48 make 6. The two longer keys need more than the 16 bytes of
    // one MD5 digest.
    expect(bytesToHex(await generateOldKey(password, salt, iterations, key.length / 8))).toBe(key)
  })

  // openssl kdf -keylen 16 -kdfopt digest:SHA512 … PBKDF2
  const key = hexToBytes('cae6ade7e0e4211fdfef69c5cf65de3b')
  const secret = cryptography.encrypt(bytesOf('plain'), key, new Uint8Array(16))
  // The data comes last in the object, so a test can replace the iteration count of 1024.
  const entryWith = (data: object) =>
    generateFileEntry({ salt: cryptography.toBase64(salt), 'iteration-count': '1024', ...data }, 'a', true)

  test('an entry that names no size and no vector has a key of 128 bits and a vector of zeros', async () => {
    expect(textOf(await decrypt(secret, entryWith({}), { password: 'pässwört密' }))).toBe('plain')
  })

  test('without a password the bytes come back', async () => {
    // `toBe` compares identity: the very same array is returned, not a copy.
    expect(await decrypt(secret, entryWith({}))).toBe(secret)
  })

  // Each case makes one number huge. The refusal has to come before the derivation, or the test
  // would run until it times out.
  test.each([{ 'iteration-count': '1e9' }, { size: '1e9' }])('%o is refused, not worked on', async data => {
    const entry = entryWith({ ...data, 'key-derivation-name': 'PKCS12' })
    await expect(decrypt(secret, entry, { password: 'a' })).rejects.toThrow('No key has')
  })
})

const format = (name: string, rest = {}) => ({ numberFormat: `org.korva.numbering.${name}`, ...rest })

// A chain of topics, each with the numbering that it gives to the next. A "+" marks a tiered number.
test.each([
  ['three tiers by default', [format('arabic'), null, null, null, null], 'arabic arabic+ arabic+ arabic arabic+'],
  ['a depth of its own', [format('roman', { numberDepth: '2' }), null, null], 'roman roman+ roman'],
  [
    'no numbers before',
    [format('roman'), format('uppercase', { prependingNumbers: 'none' }), null],
    'roman uppercase uppercase+',
  ],
  [
    '"none" stops nothing that has begun',
    [format('none'), format('lowercase'), format('none')],
    '- lowercase lowercase+',
  ],
])('legacy numbering: %s', (_, numberings, expected) => {
  // Builds the chain from its end, each topic around the one before. The first numbering lands on
  // the root, and one topic without numbering closes the chain, so three numberings make four
  // topics.
  const rootTopic = numberings.reduceRight<object>(
    (child, numbering) => ({ numbering, children: { attached: [child] } }),
    {},
  )
  validateNumberingAttributesForKorva8Document({ sheets: [{ rootTopic }] })
  // The conversion changes the topics in place. The root is left out because it receives no
  // number, which leaves one result for each numbering: with a depth of 2, the third topic begins
  // again without a tier.
  const numbers = [...allTopicsWithin([rootTopic])].slice(1).map(({ topic }) => {
    const content = (topic.extensions as { content: { pattern: string; tiered: boolean } }[] | undefined)?.[0]?.content
    return content ? content.pattern.split('-')[1] + (content.tiered ? '+' : '') : '-'
  })
  expect(numbers.join(' ')).toBe(expected)
})

test('references to files that did not arrive are deleted', () => {
  // The list mixes a missing file, one that arrived and a web address, which isn't a file of the
  // archive and has to stay.
  const sheets = [
    { image: { src: 'zuq:resources/gone' }, list: ['zuq:attachments/a', 'zuq:resources/here', 'https://a'] },
  ]
  fixZuqResourceUrls(sheets, ['zuq:resources/here'])
  // A deleted property vanishes, while a deleted item of the list keeps its place and is written
  // as null. The items after it thus keep their index.
  expect(JSON.stringify(sheets)).toBe('[{"image":{},"list":[null,"zuq:resources/here","https://a"]}]')
})
