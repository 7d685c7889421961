import { newElementId } from '../../basics/randomId'
import { isRawObject, type RawObject } from '../../basics/rawJson'
import { repairContent } from '../../document/archive/contentRepair'
import { deserializeDocumentContent } from '../../document/content/reading/contentReader'
import { readTopic } from '../../document/content/reading/topicReader'
import { topicElementOf } from '../../document/repository/access'
import type { Repository } from '../../document/repository/elements'
import type { TopicPatch } from '../../document/repository/patches'
import { commitTopicPatches } from '../../document/repository/patchTransactions'
import { shareEqualRecords } from '../../document/repository/recordSharing'
import { Document } from '../../document/views/document'
import { CHILDREN_GROUPS } from '../binding/elements'
import type { DocumentJson } from '../binding/sharedJson'

/** Answers what the JSON says, in a document that shares its unchanged records with the last answer. */
export type VersionReader = (json: DocumentJson) => Document

/**
 * Reads one version of a shared document after another. While colleagues type, versions differ in titles alone and are
 * the very same JSON everywhere else: then only those titles are read.
 */
export function makeVersionReader(): VersionReader {
  let last: { readonly json: DocumentJson; readonly repository: Repository } | null = null

  function readWhole({ content, metadata }: DocumentJson): Repository {
    const read = deserializeDocumentContent(content, metadata).internalRepository
    return last ? shareEqualRecords(read, last.repository) : read
  }

  return json => {
    try {
      const repository = (last && withNewTitles(last.repository, last.json, json)) ?? readWhole(json)
      last = { json, repository }
      return new Document(repository)
    } catch (error) {
      // No merge leads here, only a client that stores elements otherwise than as shared maps.
      console.error('Error when deserialize document', error)
      return deserializeDocumentContent(repairContent(json.content, newElementId), json.metadata)
    }
  }
}

/** Null if anything but the titles of its topics has changed. */
function withNewTitles(repository: Repository, before: DocumentJson, after: DocumentJson): Repository | null {
  const topics = before.metadata === after.metadata ? retitledTopics(before.content, after.content) : null
  if (!topics) return null
  const patches = new Map<string, Omit<TopicPatch, 'id'>>()
  for (const { id, title, titleUnedited, attributedTitle } of topics) {
    const read = readTopic({ id, title, titleUnedited, attributedTitle }, { registerId() {}, options: {} })
    if (!read || !topicElementOf(repository, read.id)) return null
    patches.set(read.id, { title: null, titleUnedited: null, attributedTitle: null, ...read })
  }
  return commitTopicPatches(repository, patches)
}

const TITLE_KEYS: ReadonlySet<string> = new Set(['title', 'titleUnedited', 'attributedTitle'])
const KEYS_TOWARDS_TOPICS: ReadonlySet<string> = new Set(['rootTopic', 'children', ...CHILDREN_GROUPS])

/** The objects on the way from the sheets down to the topics that have other titles; null for any other change. */
function retitledTopics(before: unknown, after: unknown): ReadonlySet<RawObject> | null {
  const retitled = new Set<RawObject>()
  // The list grows while it is walked: trees may be deeper than the call stack.
  const pairs = [[before, after] as const]
  for (const [former, present] of pairs) {
    if (former === present) continue
    if (Array.isArray(former) && Array.isArray(present) && former.length === present.length) {
      for (const [index, item] of present.entries()) pairs.push([former[index], item])
    } else if (isRawObject(former) && isRawObject(present)) {
      for (const key of Object.keys({ ...former, ...present })) {
        if (former[key] === present[key]) continue
        if (TITLE_KEYS.has(key)) retitled.add(present)
        else if (KEYS_TOWARDS_TOPICS.has(key)) pairs.push([former[key], present[key]])
        else return null
      }
    } else return null
  }
  return retitled
}
