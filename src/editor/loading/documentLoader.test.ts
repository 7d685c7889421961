/*
 * Checks which events the host hears, and in which order, when documents are loaded, approved,
 * repaired or validated. Most cases drive a whole test page with commands and then read the events
 * it has collected; the cases about overtaking use a bare loader, so that the test can choose when
 * each content arrives. Fake timers are in place around each test, and a page test settles the
 * pending promises before it looks at the events.
 */
import { firstValueFrom, Subject } from 'rxjs'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { contentOf, currentMetadata, startTestPage } from '../hostEntry.fixture'
import { makeDocumentLoader } from './documentLoader'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  // Real timers come back after each test, so the fake clock can't leak into the next one.
  vi.useRealTimers()
})

/** Lets everything that doesn't wait for time come to its end. */
const settle = () => vi.advanceTimersByTimeAsync(0)

/**
 * JSON.stringify leaves out keys that are undefined: metadataOf('3') has no layout version at all,
 * rather than an empty one.
 */
const metadataOf = (dataStructureVersion?: string, layoutEngineVersion?: string) =>
  JSON.stringify({ dataStructureVersion, layoutEngineVersion })

describe('what the host hears when it sends a document', () => {
  const shownAtOnce = ['InitSheets']
  // The content is pushed before InitSheets is sent, the metadata follows after it.
  const shownAndPushed = ['UpdateContentJson', 'InitSheets', 'UpdateMetadataJson']

  // A row names only what differs from a readable document with one sheet. A new document counts
  // as approved from the start, so it raises no question even without a version, and its older
  // layout is not announced.
  test.each([
    ['a current document', { metadata: metadataOf('3', '5') }, shownAtOnce],
    ['one of a newer editor', { metadata: metadataOf('4', '5') }, ['OnUnsupportedDataStructure']],
    ['one of an older format', { metadata: metadataOf('2', '5') }, ['OnArchivingIncompatibility']],
    ['one without any version', {}, ['OnArchivingIncompatibility']],
    ['a new one, which has no old file', { isCreating: true }, shownAndPushed],
    [
      'one of an older layout',
      { metadata: metadataOf('3', '3') },
      ['OnLayoutEngineIncompatibility', ...shownAndPushed],
    ],
    ['a new one of an older layout', { metadata: metadataOf('3', '3'), isCreating: true }, shownAndPushed],
    ['damaged content', { sheets: '[{', metadata: currentMetadata }, ['OnUnarchiveKorvaDocumentFailed']],
    ['a damaged template', { sheets: '[{', isCreating: true }, ['OnUnarchiveKorvaDocumentFailed']],
    ['no sheets', { sheets: '[]', metadata: currentMetadata }, ['OnUnarchiveKorvaDocumentFailed']],
  ])('%s', async (_, payload, expected) => {
    const page = startTestPage()
    page.command('Init', { sheets: contentOf('A'), ...payload })
    await settle()
    // UpdateSheetId is taken out before comparing, so these rows say nothing about it.
    expect(page.takeEventNames().filter(name => name !== 'UpdateSheetId')).toEqual(expected)
  })

  test('the layout version that it reads is told, and the current one is pushed', async () => {
    const page = startTestPage()
    page.command('Init', { sheets: contentOf('A'), metadata: metadataOf('3', 'abc') })
    await settle()
    // 'abc' can't be placed among the versions, so the loader both announces the reason and writes
    // the current layout version into the metadata, which is the '5' expected below.
    expect(page.payloadsOf('OnLayoutEngineIncompatibility')).toEqual([{ reason: 'undetermined' }])
    expect(JSON.parse(page.payloadsOf('UpdateMetadataJson')[0]?.content ?? '')).toMatchObject({
      creator: { name: 'Crumb', version: 'test' },
      dataStructureVersion: '3',
      layoutEngineVersion: '5',
    })
  })

  test('texts of a template are translated, and its sheets follow their theme', async () => {
    const page = startTestPage()
    page.command('Init', { sheets: contentOf('Plan'), isCreating: true })
    await settle()
    const [push] = page.payloadsOf('UpdateContentJson')
    // The translated title counts as unedited text of the template no longer: the flag that goes
    // out is false.
    expect(push).toMatchObject({ rootTitle: 'translated Plan', topicCount: 1, rootTitleUnedited: false })
    expect(JSON.parse(push?.content ?? '')[0]).toMatchObject({
      title: 'translated Plan',
      floatingTopicAutoColor: 'follow-color-theme',
      relationshipAutoColor: 'follow-target-topic',
    })
  })
})

describe('approval of an older format', () => {
  test('shows the document that waits, once', async () => {
    const page = startTestPage()
    page.command('Init', { sheets: contentOf('A') })
    await settle()
    // Taking the names empties the record, so the last check sees only what the approvals cause.
    page.takeEventNames()
    page.command('ApproveDataStructureOverriding')
    // The first approval shows the document and clears the waiting place. The second finds nothing
    // waiting and nothing being read, and returns without an event.
    page.command('ApproveDataStructureOverriding')
    await settle()
    expect(page.takeEventNames()).toEqual(['UpdateContentJson', 'InitSheets', 'UpdateMetadataJson', 'UpdateSheetId'])
  })

  test('given while the document is being read, it spares the question', async () => {
    const page = startTestPage()
    page.command('Init', { sheets: contentOf('A') })
    // Nothing has settled yet, so the approval marks the load that is still being read, and the
    // later version check lets it pass.
    page.command('ApproveDataStructureOverriding')
    await settle()
    expect(page.takeEventNames()).toContain('InitSheets')
  })

  test('does not count for a later document', async () => {
    const page = startTestPage()
    // This approval finds no document and is dropped. The one after the damaged Init marks only
    // that load, and the mark goes with it; the last Init therefore asks again.
    page.command('ApproveDataStructureOverriding')
    page.command('Init', { sheets: '[{' })
    page.command('ApproveDataStructureOverriding')
    await settle()
    page.command('Init', { sheets: contentOf('A') })
    await settle()
    expect(page.takeEventNames()).toEqual(['OnUnarchiveKorvaDocumentFailed', 'OnArchivingIncompatibility'])
  })
})

describe('loads that overtake each other', () => {
  /** A loader whose documents arrive when the test says so; the log names what is shown. */
  function startLoader() {
    const log: string[] = []
    const loader = makeDocumentLoader({
      send: name => log.push(name),
      // The loader flushes the shown document before it announces something about another one; the
      // log records this to make the order visible.
      currentEditor: () => ({ flushContent: () => log.push('the shown document is sent') }),
      openEditor(document) {
        log.push(`${document.sheets[0]?.title} is shown`)
        return { pushContent: () => {} }
      },
    })
    return {
      log,
      load(content: string) {
        // A Subject keeps no value for late subscribers, so firstValueFrom has to subscribe before
        // the test emits. The load takes its number here, when it is asked for, and not when its
        // content arrives.
        const $content = new Subject<string>()
        const isShown = loader.initCrumb({
          content: firstValueFrom($content),
          metadata: currentMetadata,
          isCreating: false,
        })
        return () => {
          $content.next(content)
          return isShown
        }
      },
    }
  }

  test.each(['A', 'not JSON'])('nothing is heard of an older one (%s) once a newer one was read', async title => {
    const { log, load } = startLoader()
    const finishOlder = load(title === 'A' ? contentOf(title) : title)
    const finishNewer = load(contentOf('B'))
    // The array is evaluated from left to right, so B, number 2, is read first. A, number 1, then
    // falls below the newest number read and ends with false, before a failure could be reported.
    expect([await finishNewer(), await finishOlder()]).toEqual([true, false])
    expect(log).toEqual(['B is shown', 'InitSheets'])
  })

  test('a newer one that fails drops nothing', async () => {
    const { log, load } = startLoader()
    const finishOlder = load(contentOf('A'))
    const finishNewer = load('not JSON')
    // A failed load doesn't raise the newest number read. It stays 0, so A with number 1 is still
    // shown after number 2 has failed.
    expect([await finishNewer(), await finishOlder()]).toEqual([false, true])
    expect(log).toEqual(['the shown document is sent', 'OnUnarchiveKorvaDocumentFailed', 'A is shown', 'InitSheets'])
  })
})

describe('repair', () => {
  // Used twice below, so that two topics share one id. The text is still valid JSON: it fails
  // because of its content, not in parsing.
  const duplicate = { id: 'same', class: 'topic', title: 'twice' }
  const damaged = JSON.stringify([
    { id: 's', class: 'sheet', rootTopic: { id: 'r', class: 'topic', children: { attached: [duplicate, duplicate] } } },
  ])

  test('mends the last content that failed, and what it answers can be opened', async () => {
    const page = startTestPage()
    page.command('Init', { sheets: damaged, metadata: currentMetadata })
    await settle()
    page.command('RepairDocument')
    await settle()
    const [repaired] = page.payloadsOf('OnContentRepaired')
    // payloadsOf leaves the record as it is, so the names can still be taken after it.
    expect(page.takeEventNames()).toEqual(['OnUnarchiveKorvaDocumentFailed', 'OnContentRepaired'])
    page.command('Init', { sheets: repaired?.content, metadata: currentMetadata })
    await settle()
    // The repair keeps both topics instead of dropping the duplicate.
    expect(page.editor().$doc.value.sheets[0]?.rootTopic.children.map(({ title }) => title)).toEqual(['twice', 'twice'])
  })

  test('has nothing to say without a failure, nor about what is no JSON at all', async () => {
    const page = startTestPage()
    page.command('RepairDocument')
    await settle()
    page.command('Init', { sheets: 'no JSON', metadata: currentMetadata })
    await settle()
    page.command('RepairDocument')
    await settle()
    // The first repair has no failed content to work on. The second has the text 'no JSON', but
    // mending gives nothing for it, so the answer is the same event.
    expect(page.takeEventNames()).toEqual([
      'OnContentRepairedFailed',
      'OnUnarchiveKorvaDocumentFailed',
      'OnContentRepairedFailed',
    ])
  })
})

// Versions '2' and '4' get the same answer in different ways: the older format is read and then
// found incompatible, the newer one already fails in reading.
test.each([
  ['Readable', contentOf('A'), metadataOf('3')],
  ['Compatibility', contentOf('A'), metadataOf('2')],
  ['Compatibility', contentOf('A'), metadataOf('4')],
  ['Invalid', '[{', metadataOf('3')],
  ['Invalid', '[]', metadataOf('3')],
])('a recovery copy is %s', async (result, content, metadata) => {
  const page = startTestPage()
  page.command('ValidateRecovery', { id: 7, content, metadata })
  await settle()
  expect(page.payloadsOf('OnRecoveryValidated')).toEqual([{ id: 7, result }])
})
