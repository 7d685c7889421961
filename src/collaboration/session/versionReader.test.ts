/*
 * Runs one version reader through a chain of edits to a shared document and holds each answer
 * against a complete new reading of the same state. The reader keeps its last answer, so the edits
 * build on one another and their order matters.
 */
import { expect, test } from 'vitest'
import { shareEqualRecords } from '../../document/repository/recordSharing'
import { makeMainDocument } from '../binding/mainDocument'
import { setSharedMapKey, sharedMetadataOf } from '../binding/sharedJson'
import { documentOn, serverWith } from './team.fixture'
import { makeVersionReader } from './versionReader'

test('each version says what a fresh reading says, under a revision of its own', () => {
  const server = serverWith('root(a(b c) d)')
  const main = makeMainDocument(server)
  const nodeOf = (id: string) => main.index().get(id)!.node
  const set = (id: string, key: string, value: unknown) => () => setSharedMapKey(nodeOf(id), key, value)
  // Title keys of topics can take the short way through the reader. A sheet's title, another
  // `href`, children in a new order or new metadata must lead to a whole reading, even where a
  // title changes along with them.
  const changes = [
    set('b', 'title', 'typed'),
    set('b', 'attributedTitle', [{ text: 'typed', 'fo:font-weight': 'bold' }]),
    set('root', 'titleUnedited', true),
    () => nodeOf('b').delete('attributedTitle'),
    set('c', 'title', 7),
    set(main.elements()[0]!.id, 'title', 'a sheet'),
    set('a', 'children', { attached: [{ id: 'c', title: 'first' }, { id: 'b' }] }),
    () => [set('d', 'title', 'linked')(), set('d', 'href', 'https://example.org')()],
    () => [set('d', 'title', 'noted')(), sharedMetadataOf(server).set('note', 'new')],
  ]
  const read = makeVersionReader()
  let former = read(main.json())
  for (const change of changes) {
    change()
    const version = read(main.json())
    // `toBe` asks for the very same object: a single differing record would leave the fresh
    // repository distinct from the version's.
    expect(shareEqualRecords(documentOn(server).internalRepository, version.internalRepository)).toBe(
      version.internalRepository,
    )
    expect(version.sheets[0]?.revisionId).not.toBe(former.sheets[0]?.revisionId)
    former = version
  }
})
