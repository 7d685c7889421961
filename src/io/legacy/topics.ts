// A legacy "topic" element as a topic of the content. Members that are `undefined` are left out of its text.

import { filterNonNullable } from '../../basics/existence'
import { randomId } from '../../basics/randomId'
import { resourcePathOfAttachmentLink } from '../../toolkit/vocabulary/topicContent/links'
import { unlessEmpty } from '../archive/nodes/node'
import type { LegacyConversionContext } from './conversionContext'
import { convertLegacyNotes } from './notes'
import { allInside, attributeOf, attributesOf, childrenOf, firstInside, firstTextOf, numberOf, pointOf } from './xml'

/** With all below it. Fails when one of their files cannot be read. */
export async function convertLegacyTopic(topic: Element, context: LegacyConversionContext): Promise<object> {
  // A Map keeps the last value set for a key, so reversing the children first makes the first of
  // two parts with the same name win. The keys are in lower case, and convertPart must be asked
  // with such names.
  const parts = new Map(
    childrenOf(topic)
      .reverse()
      .map(part => [part.tagName.toLowerCase(), part]),
  )
  // A missing part gives undefined without calling the converter, which is what leaves the member
  // out of the text.
  const convertPart = <Result>(name: string, convert: (part: Element) => Result) => {
    const part = parts.get(name)
    return part && convert(part)
  }
  // All of these may import files, so they run together, and the first to reject fails this topic
  // and the ones above it. The recursion runs through convertChildren, which calls
  // convertLegacyTopic for each topic below.
  const [image, href, notes, extensions, children] = await Promise.all([
    convertImages(childrenOf(topic, 'xhtml:img'), context),
    convertLink(attributeOf(topic, 'xlink:href'), context),
    convertPart('notes', part => convertLegacyNotes(part, context)),
    convertPart('extensions', part =>
      Promise.all(allInside(part, 'extension').map(one => convertExtension(one, context))),
    ),
    convertPart('children', part => convertChildren(part, context)),
  ])
  return {
    id: idOf(topic),
    class: attributeOf(topic, 'class') || undefined,
    branch: attributeOf(topic, 'branch') || undefined,
    structureClass: attributeOf(topic, 'structure-class') || undefined,
    title: titleOf(parts.get('title')),
    width: convertPart('title', title => (title.hasChildNodes() && numberOf(title, 'svg:width')) || undefined),
    position: pointOf(parts.get('position')),
    image,
    numbering: convertPart('numbering', convertNumbering),
    href,
    notes,
    labels: convertPart('labels', part => filterNonNullable(allInside(part, 'label').map(firstTextOf))),
    style: context.styles.ofTopic(topic),
    markers: unlessEmpty(
      allInside(parts.get('marker-refs'), 'marker-ref').map(ref => ({ markerId: attributeOf(ref, 'marker-id') })),
    ),
    comments: context.comments.get(topic.getAttribute('id'))?.flatMap(convertComment),
    extensions,
    boundaries: unlessEmpty(allInside(parts.get('boundaries'), 'boundary').map(one => convertBoundary(one, context))),
    summaries: convertPart('summaries', part => allInside(part, 'summary').map(convertSummary)),
    children: children ?? {},
  }
}

/** The document would drop an element without one, and all that is in it. */
export const idOf = (element: Element): string => element.getAttribute('id') || randomId()

/**
 * An empty title ends as undefined, not as an empty string. Only the first child node of the
 * element is read.
 */
const titleOf = (title: Element | null | undefined) => firstTextOf(title)?.replaceAll('\r', '') || undefined

async function convertChildren(children: Element, context: LegacyConversionContext): Promise<object> {
  const groups = childrenOf(children, 'topics')
  // Only direct children are taken: a search at any depth would also find the groups of topics
  // further down and lift them to this level.
  const converted: Record<string, readonly object[]> = {}
  for (const type of ['attached', 'detached', 'summary', 'callout']) {
    // The first group of a type is the one that counts, and a group of a type not in the list is
    // left out. A type without a group gets no key, while an empty group gets an empty list.
    const group = groups.find(topics => topics.getAttribute('type') === type)
    if (group)
      converted[type] = await Promise.all(childrenOf(group, 'topic').map(one => convertLegacyTopic(one, context)))
  }
  return converted
}

/** The first picture that can be had. */
async function convertImages(images: readonly Element[], context: LegacyConversionContext) {
  // The pictures are tried one after the other, so those behind the first usable one are never
  // imported.
  for (const image of images) {
    const source = attributeOf(image, 'xhtml:src') ?? ''
    // Cuts off the scheme: "abc:pics/a.png" becomes "pics/a.png". Without a colon lastIndexOf
    // gives -1, the slice starts at 0 and the path stays whole.
    const localPath = source.slice(source.lastIndexOf(':') + 1)
    const src = source.startsWith('http') ? source : await context.importLegacyResource(localPath)
    if (!src) continue
    return {
      src,
      align: attributeOf(image, 'align') || undefined,
      width: numberOf(image, 'svg:width') || undefined,
      height: numberOf(image, 'svg:height') || undefined,
    }
  }
  return undefined
}

function convertLink(href: string | undefined, context: LegacyConversionContext) {
  // Null means that the link is no attachment, so the check must be against null and not for any
  // falsy value. Other links are kept as they are, with an empty one as undefined.
  const attachment = resourcePathOfAttachmentLink(href)
  return attachment === null ? href || undefined : context.importLegacyResource(attachment)
}

const convertNumbering = (numbering: Element) => ({
  numberFormat: attributeOf(numbering, 'number-format'),
  numberDepth: attributeOf(numbering, 'number-depth'),
  numberSeparator: attributeOf(numbering, 'number-separator'),
  prependingNumbers: attributeOf(numbering, 'prepending-numbers'),
  prefix: firstTextOf(firstInside(numbering, 'prefix')),
  suffix: firstTextOf(firstInside(numbering, 'suffix')),
})

/**
 * The result is a list so that the caller's flatMap can drop a comment. That happens when the
 * content element is missing, and also when it is empty, since it then has no first child to read.
 */
function convertComment(comment: Element): object[] {
  const content = firstTextOf(firstInside(comment, 'content'))
  if (content === undefined) return []
  return [{ creationTime: numberOf(comment, 'time'), author: attributeOf(comment, 'author'), content }]
}

async function convertExtension(extension: Element, context: LegacyConversionContext): Promise<object> {
  const provider = attributeOf(extension, 'provider')
  const content = firstInside(extension, 'content')
  // The error passes up through each Promise.all, so one such extension fails the conversion of
  // the whole sheet.
  if (!content) throw new Error(`The extension ${provider} has no content`)
  const resourceRefs = firstInside(extension, 'resource-refs')
  // A reference without an id is asked for under the empty path. References for which nothing
  // comes back are filtered out below, so an element whose references all fail to resolve gives an
  // empty list, and only a missing element gives undefined.
  const paths = allInside(resourceRefs, 'resource-ref').map(ref => attributeOf(ref, 'resource-id') ?? '')
  const references = await Promise.all(paths.map(path => context.importLegacyResource(path)))
  return {
    provider,
    content: childrenOf(content).map(child => ({ name: child.nodeName, content: extensionValueOf(child) })),
    resourceRefs: resourceRefs ? filterNonNullable(references) : undefined,
  }
}

/**
 * An element without child elements gives its text, or undefined when empty; any other gives a
 * list with one entry per child, and text between the children is ignored. If it holds a child b
 * with the attribute k="1" and the text t, the result is [{ name: 'b', content: 't', attrs: { k:
 * '1' } }]. The attributes of the element itself are left to the caller, and convertExtension
 * doesn't keep them for the outermost level.
 */
function extensionValueOf(element: Element): unknown {
  if (!element.firstElementChild) return firstTextOf(element)
  return childrenOf(element).map(child => ({
    name: child.nodeName,
    content: extensionValueOf(child),
    attrs: attributesOf(child),
  }))
}

const convertBoundary = (boundary: Element, { styles }: LegacyConversionContext) => ({
  id: idOf(boundary),
  range: attributeOf(boundary, 'range'),
  title: titleOf(firstInside(boundary, 'title')),
  style: styles.ofBoundary(boundary),
})

/**
 * The range and the topic's id are passed on as written, without a check that they fit the topics
 * of this sheet.
 */
const convertSummary = (summary: Element) => ({
  id: idOf(summary),
  range: attributeOf(summary, 'range'),
  topicId: attributeOf(summary, 'topic-id'),
})
