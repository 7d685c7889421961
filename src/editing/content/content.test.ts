/*
 * Checks the commands that change what topics carry: markers, attachments, recordings, images, web
 * links and to-dos. A context comes from a sketch such as root(a*), where the star marks a
 * selected topic, and from attributes given by topic id. The factories go through run, which hands
 * back the next context, or null where a factory offers no command. Results are read from the
 * topics, the selection or a new sketch. Later steps often take the context that an earlier one
 * gave, so their order counts.
 */
import { describe, expect, test } from 'vitest'
import type { JsonValue } from '../../document/repository/elements'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { isSameMarkerGroup } from '../../themes/pictures/markers'
import { linkPreviewInfoFromTopic } from '../../toolkit/vocabulary/topicContent/linkPreviewExtension'
import type { EditContext } from '../context/editContext'
import { type TopicAttributes, topicOf } from '../context/sheetChanges'
import { contextOf, run, sketchOf } from '../context/sketch.fixture'
import { makeExecutorForDeletingSelectedObjects } from '../deleteSelection'
import {
  audioNotesFromTopic,
  makeExecutorForInsertingAttachmentTopics,
  makeExecutorForInsertingAudioNoteTopic,
  makeExecutorForRemovingAttachmentLinks,
  makeExecutorForRemovingAudioNotes,
} from './attachments'
import {
  makeExecutorForResettingImageSize,
  makeExecutorForSettingImageSource,
  setTopicImageAttributes,
  topicImageAttributesOf,
} from './images'
import { makeExecutorForSettingTopicWebLink, type WebLink } from './links'
import { makeExecutorForAddingMarkerToTopics, makeExecutorForRemovingMarkerFromTopics } from './markers'
import {
  makeExecutorForAddingTopicsTodo as add,
  makeExecutorForCancelingTopicsTodo as cancel,
  makeExecutorForCheckingTopicsTodo as check,
  makeExecutorForRemovingTopicsTodo as remove,
  makeExecutorForUncheckingTopicsTodo as uncheck,
} from './todos'

const extension = (provider: string, content: JsonValue) => ({ extensions: { [provider]: { content, resources: [] } } })
/**
 * A null context throws here, so a command that is unexpectedly unavailable fails its test.
 */
const topicA = (context: EditContext | null) => topicOf(context!.sheet, 'a')!
/**
 * Topic a is selected from the start, so commands that work on the selection reach it.
 */
const withA = (attributes: TopicAttributes) => contextOf('root(a*)', { a: attributes })

// From priority-1 and own, priority-2 pushes out priority-1 and lands at the end. Adding
// priority-1 again gives the same set in another order, which counts as no change, so the old
// order stays.
test.each([
  ['priority-2', ['own', 'priority-2']],
  ['priority-1', ['priority-1', 'own']],
  ['another', ['priority-1', 'own', 'another']],
])('adding the marker %s replaces only another one of its group', (markerId, markers) => {
  const options = { payload: { markerId }, shouldReplaceMarker: isSameMarkerGroup }
  const added = run(makeExecutorForAddingMarkerToTopics, withA({ markers: ['priority-1', 'own'] }), options)!
  expect(topicA(added).markers).toEqual(markers)
  const removed = run(makeExecutorForRemovingMarkerFromTopics, added, options)
  // A marker that was replaced doesn't return: once priority-2 has come and gone, only own is
  // left.
  expect(topicA(removed).markers).toEqual(markers.filter(id => id !== markerId))
})

test('files become children, and keep their topics when they are removed', () => {
  const files = ['one', 'two'].map(fileName => ({ fileName, resourcePath: `resources/${fileName}` }))
  const added = run(makeExecutorForInsertingAttachmentTopics, 'root(a+*(x))', { payload: { files } })!
  // The new topics follow the child x and take over the selection, on which the removal below
  // works.
  expect(sketchOf(added)).toBe('root(a(x one* two*))')
  const linksIn = (context: EditContext | null) => topicA(context).children.map(({ href }) => href)
  expect(linksIn(added)).toEqual([null, 'zuq:resources/one', 'zuq:resources/two'])
  // Three nulls, not an empty list: the links go, the topics stay.
  expect(linksIn(run(makeExecutorForRemovingAttachmentLinks, added))).toEqual([null, null, null])
  // A link to the web is no attachment, so there is no command.
  expect(run(makeExecutorForRemovingAttachmentLinks, withA({ href: 'https://a.test' }))).toBeNull()
})

test('so does a recording', () => {
  const payload = { title: 'Talk', resourcePath: 'resources/talk.m4a' }
  const added = run(makeExecutorForInsertingAudioNoteTopic, 'root(a*)', { payload })!
  expect(audioNotesFromTopic(topicA(added).children[0]!)).toMatchObject({ resourcePath: 'resources/talk.m4a' })
  const removed = run(makeExecutorForRemovingAudioNotes, added)!
  // Talk stays selected as a plain topic, so the second removal looks at the same topic and finds
  // no recording.
  expect(sketchOf(removed)).toBe('root(a(Talk*))')
  expect(run(makeExecutorForRemovingAudioNotes, removed)).toBeNull()
})

describe('an image', () => {
  const payload = { imageSource: 'zuq:resources/new.png' }

  test('replaces an equation with all its settings', () => {
    const before = withA({
      imageSource: 'zuq:old',
      imageWidth: 9,
      ...extension(ExtensionProviders.Equation, { content: 'x' }),
    })
    const after = run(makeExecutorForSettingImageSource, before, { payload })
    // The width of 9 was set for the old picture and must not carry over to the new one.
    expect(topicA(after)).toMatchObject({ ...payload, imageWidth: null, extensionProviders: [] })
    // Without a source the executor returns its context; toBe asks for that very object, not for
    // an equal one.
    expect(run(makeExecutorForSettingImageSource, before, { payload: { imageSource: null } })).toBe(before)
  })

  // A card without a kind leaves its address as a plain link; one of the kind map takes the link
  // along.
  test.each([
    [{ title: 'Page' }, 'https://a.test'],
    [{ title: 'Map', kind: 'map' }, null],
  ])('replaces the card %o, which leaves the link %s', (card, href) => {
    const context = withA({ href: 'https://a.test', ...extension(ExtensionProviders.LinkPreview, card) })
    // The card is selected here, not the topic, yet the topic behind it gets the image.
    const after = run(
      makeExecutorForSettingImageSource,
      { ...context, selection: { kind: 'link-previews', topics: ['a'] } },
      { payload },
    )
    expect(topicA(after)).toMatchObject({ href, extensionProviders: [] })
    // No card is left to be selected, so the selection falls back to the topic.
    expect(after?.selection?.kind).toBe('topics')
  })

  test('gets its natural size back, once it shows', () => {
    const context: EditContext = {
      ...withA({ imageSource: 'zuq:a.png', imageWidth: 50 }),
      selection: { kind: 'images', topics: ['a'] },
    }
    // In the figure that run supplies the image doesn't count as shown, which holds the command
    // back despite the width of 50.
    expect(run(makeExecutorForResettingImageSize, context)).toBeNull()
    // A null figure skips that check.
    const reset = run(makeExecutorForResettingImageSize, context, { sheetFigure: null })!
    expect(topicA(reset)).toMatchObject({ imageSource: 'zuq:a.png', imageWidth: null })
    // Width and height are both null by now, so nothing is left to reset.
    expect(run(makeExecutorForResettingImageSize, reset, { sheetFigure: null })).toBeNull()
  })

  test('goes to another topic with its equation, and is deleted without its topic', () => {
    const context = contextOf('root(a b)', {
      b: { imageSource: 'zuq:b', ...extension(ExtensionProviders.Equation, { content: 'x' }) },
    })
    const sheet = setTopicImageAttributes(context.sheet, 'a', topicImageAttributesOf(topicOf(context.sheet, 'b')!))
    // What is selected decides what deletion takes: with the image selected, topic a survives and
    // only loses its image and equation.
    const copied: EditContext = { ...context, sheet, selection: { kind: 'images', topics: ['a'] } }
    expect(topicA(copied)).toMatchObject({ imageSource: 'zuq:b', extensionProviders: [ExtensionProviders.Equation] })
    const deleted = run(makeExecutorForDeletingSelectedObjects, copied)!
    expect(sketchOf(deleted)).toBe('root(a* b)')
    expect(topicA(deleted)).toMatchObject({ imageSource: null, extensionProviders: [] })
  })
})

describe('a web link', () => {
  const href = 'https://a.test'
  // A link counts as a video only with both the picture and the embed address.
  const video = { href, videoThumbnail: 'zuq:still.png', videoEmbedUrl: 'https://a.test/embed' }
  // The payload names topic a, whatever is selected. A refused change returns the same context
  // instead of null.
  const linked = (context: EditContext, value: WebLink | null, expectedHref?: string | null) =>
    run(makeExecutorForSettingTopicWebLink, context, { payload: { topicId: 'a', value, expectedHref } })!

  // Topic a has its id as its title, so "a" is no new title: the flag and the one run stay. "Page"
  // differs, which clears both.
  test.each([
    ['Page', null, 0],
    ['a', true, 1],
  ])(
    'with the title "%s" leaves a placeholder: %s, and so many runs of the title: %i',
    (title, titleUnedited, count) => {
      const before = withA({ titleUnedited: true, attributedTitle: [{ text: 'a' }] })
      const after = topicA(linked(before, { href, title }))
      expect(after).toMatchObject({ title, titleUnedited })
      expect(after.attributedTitle).toHaveLength(count)
    },
  )

  test.each<[WebLink | null, string[]]>([
    [null, []],
    [{ ...video, displayMode: 'preview' }, [ExtensionProviders.LinkPreview]],
  ])('to a video takes its picture along when it becomes %o', (value, extensionProviders) => {
    const before = linked(withA({}), video)
    expect(topicA(before).imageSource).toBe(video.videoThumbnail)
    // Without a link the image goes because the figure had a video; with a preview it goes because
    // a card stores no thumbnail as the topic's image.
    expect(topicA(linked(before, value))).toMatchObject({ imageSource: null, extensionProviders })
  })

  // For the same address, kind and privacy come from the stored card, though the new link names
  // neither. Another address starts with a null kind.
  test.each([
    [href, { kind: 'map', private: true }],
    ['https://b.test', { kind: null }],
  ])('remembers what it leads to only while it stays the same: %s', (next, card) => {
    const before = withA({ href, ...extension(ExtensionProviders.LinkPreview, { kind: 'map', private: true }) })
    expect(linkPreviewInfoFromTopic(topicA(linked(before, { href: next, displayMode: 'embed' })))).toMatchObject(card)
  })

  test('replaces neither an attachment nor a link that has changed meanwhile', () => {
    const attached = withA({ href: 'zuq:file' })
    // No expected link is given, so none is compared; the attachment's own link is what can't be
    // changed.
    expect(linked(attached, { href })).toBe(attached)
    const changed = withA({ href: 'https://b.test' })
    // An expected null means that the topic should have no link, but it has one by now.
    expect(linked(changed, { href }, null)).toBe(changed)
  })

  test('goes when its card is deleted', () => {
    const before = linked(withA({}), { href, displayMode: 'embed' })
    const after = run(makeExecutorForDeletingSelectedObjects, {
      ...before,
      selection: { kind: 'embeds', topics: ['a'] },
    })
    expect(topicA(after)).toMatchObject({ href: null, extensionProviders: [] })
    expect(after?.selection).toEqual({ kind: 'topics', topics: ['a'] })
  })
})

describe('to-dos', () => {
  const commands = { add, remove, check, uncheck, cancel }
  const task = (content: JsonValue) => extension(ExtensionProviders.Task, content)
  // Keyed by topic id; a sketch uses just those it names. The planned task has progress but no
  // status, which sets it apart from the to-dos.
  const attributes = {
    list: task({ status: 'todo' }),
    open: task({ status: 'todo', priority: 1 }),
    done: task({ status: 'done' }),
    planned: task({ progress: 0.5 }),
    crossed: { classes: ['expiredTopic'] },
  }
  // A class wins over a task, so a crossed-out topic reads as expiredTopic whatever its task.
  const stateOf = (context: EditContext, id: string) => {
    const topic = topicOf(context.sheet, id)
    return topic?.classes[0] ?? topic?.extensionBy(ExtensionProviders.Task)?.content ?? null
  }

  // Null in the last place means that nothing would change, so no command is offered. Ticking list
  // reaches the to-dos below it, even through a, which has none, while list itself stays open.
  // Removing takes the task of list but not that of open below it.
  test.each<[keyof typeof commands, string, Record<string, unknown> | null]>([
    [
      'add',
      'root(a*(!note*) planned* crossed*)',
      { a: { status: 'todo' }, note: null, planned: { progress: 0.5 }, crossed: { status: 'todo' } },
    ],
    ['add', 'root(open*)', null],
    ['check', 'root(list*(a(open) done))', { list: { status: 'todo' }, a: null, open: { status: 'done' } }],
    ['check', 'root(done*)', null],
    ['uncheck', 'root(list*(open done))', { open: { status: 'todo', priority: 1 }, done: { status: 'todo' } }],
    ['uncheck', 'root(open*)', null],
    ['remove', 'root(list*(open) planned*)', { list: null, open: { status: 'todo' }, planned: { progress: 0.5 } }],
    ['cancel', 'root(list*(a(open)) b*)', { list: 'expiredTopic', a: null, open: 'expiredTopic', b: null }],
  ])('%s on %s', (command, sketch, expected) => {
    const after = run(commands[command], contextOf(sketch, attributes))
    if (!after || !expected) return expect(after).toBe(expected)
    // Matches in part: open may keep its priority of 1 where just its status is named.
    expect(Object.fromEntries(Object.keys(expected).map(id => [id, stateOf(after, id)]))).toMatchObject(expected)
  })

  test('lose all but their status when they are ticked, and that too when they are crossed out', () => {
    const context = contextOf('root(open*)', attributes)
    // Unlike the table above, toEqual allows no further field, so the priority must be gone.
    expect(stateOf(run(check, context)!, 'open')).toEqual({ status: 'done' })
    // Asks the topic directly, since stateOf would stop at the class.
    expect(topicOf(run(cancel, context)!.sheet, 'open')?.extensionProviders).toEqual([])
  })
})
