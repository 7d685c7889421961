import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import * as build from '../../document/commands/testDocument.fixture'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { makeTestLayout } from '../../layout/sheet/layoutOnce.fixture'
import { makeDefaultLayoutExtensions } from '../../plugins/defaultLayoutExtensions'
import { makeViewerStringTranslator } from '../../themes/texts/translators'
import { LogicChartStructureClass } from '../../toolkit/vocabulary/structureClasses'
import type { EditContext, Selection } from './editContext'
import type { ExecutorFactory, ExecutorOptions } from './executor'
import { type TopicAttributes, updateTopics } from './sheetChanges'

// A sheet with its selection, in one line:
//
//   root(a*(a1 a2) b+(b1) [0-1] {0-1}sum !note ~float([])) a>b <zone:float>
//
//   a(…)    a topic, by its id and title, and what hangs on it      *       after a thing: it is selected
//   b+      folded                                                  ~float  a floating topic
//   [0-1]   a boundary around children; its id is "root[0-1]"       !note   a callout
//   []      a boundary around the floating topic itself             {0-1}sum  a summary and its topic
//   a>b     a relationship, with that id                            <zone:float,…>  a zone and its topics
//
// The root is a logic chart to the right unless it is given another structure.

/** Attributes go by topic id. */
export function contextOf(sketch: string, attributes: Readonly<Record<string, TopicAttributes>> = {}): EditContext {
  const tokens = sketch.match(/[()]|[^\s()]+/g) ?? []
  const selected: string[] = []
  const named = (id: string, token: string) => {
    if (token.endsWith('*')) selected.push(id)
    return id
  }

  function readTopic(token: string): TopicBuilder {
    const topic = build.topic(named(token.replace(/^(~|!|\{.*\})|[+*]+$/g, ''), token))
    if (token.includes('+')) topic.attrs({ branchState: 'folded' })
    if (tokens[0] !== '(') return topic
    tokens.shift()
    const [children, floating]: [TopicBuilder[], TopicBuilder[]] = [[], []]
    const boundaries = []
    const summaries = []
    for (let next = tokens.shift(); next && next !== ')'; next = tokens.shift()) {
      const [start = 0, end = 0] = next.match(/\d+/g)?.map(Number) ?? []
      if (next.startsWith('[')) {
        const id = named(topic.id + next.replace('*', ''), next)
        boundaries.push(next.startsWith('[]') ? build.parentBoundary(id) : build.boundary(id, start, end))
      } else if (next.startsWith('{')) summaries.push(build.summary(readTopic(next), start, end))
      else if (next.startsWith('!')) topic.callout(readTopic(next))
      else if (next.startsWith('~'))
        floating.push(readTopic(next).attrs({ position: { x: 0, y: 300 * (floating.length + 1) } }))
      else children.push(readTopic(next))
    }
    return topic.children(children).detachedChildren(floating).boundaries(boundaries).summaries(summaries)
  }

  const root = readTopic(tokens.shift() ?? '').attrs({ structureClass: LogicChartStructureClass.Right })
  const zones = tokens
    .filter(token => token.startsWith('<'))
    .map(token => {
      const [id = '', ...items] = token.match(/[^<>:,*]+/g) ?? []
      const place = { position: { x: -200, y: 200 }, size: { width: 400, height: 600 } }
      return build.zone(named(id, token), ...items).attrs({ title: id, ...place })
    })
  const relationships = tokens
    .filter(token => !token.startsWith('<'))
    .map(token => {
      const id = named(token.replace('*', ''), token)
      const [source = '', target = ''] = id.split('>')
      return build.relationship(id, source, target)
    })
  const built = build.sheetOf(build.documentOf(build.sheet('sheet', root).zones(zones).relationships(relationships)))
  const sheet = updateTopics(built, Object.keys(attributes), ({ id }) => attributes[id] ?? {})
  return { sheet, selection: selectionOf(sheet, selected), pointerTarget: null, editSession: null }
}

function selectionOf(sheet: SheetView, ids: readonly string[]): Selection | null {
  const first = ids[0] === undefined ? null : sheet.query({ id: ids[0] })
  if (!first) return null
  if (first.asBoundary()) return { kind: 'boundaries', boundaries: ids }
  if (first.asRelationship()) return { kind: 'relationships', relationships: ids }
  return first.asZone() ? { kind: 'zones', zones: ids } : { kind: 'topics', topics: ids }
}

/** Topics go by their titles here, with "_" for blanks, so that new ones can be told. */
export function sketchOf({ sheet, selection }: EditContext): string {
  const selected = new Set(
    Object.values(selection ?? {})
      .filter(Array.isArray)
      .flat(),
  )
  const star = (id: string) => (selected.has(id) ? '*' : '')
  const nameOf = (id: string) => (sheet.query({ id })?.asTopic()?.title ?? id).replaceAll(' ', '_')

  function write(topic: TopicView): string {
    const parts = [
      ...topic.children.map(write),
      ...topic.boundaries.map(
        ({ id, rangeType, rangeStart, rangeEnd }) =>
          `[${rangeType === 'parent' ? '' : `${rangeStart}-${rangeEnd}`}]${star(id)}`,
      ),
      ...topic.summaries.map(summary => `{${summary.rangeStart}-${summary.rangeEnd}}${write(summary.topic)}`),
      ...(topic.callout ? [`!${write(topic.callout)}`] : []),
      ...topic.detachedChildren.map(child => `~${write(child)}`),
    ]
    const head = nameOf(topic.id) + (topic.branchState === 'folded' ? '+' : '') + star(topic.id)
    return parts.length > 0 ? `${head}(${parts.join(' ')})` : head
  }

  return [
    write(sheet.rootTopic),
    ...sheet.relationships.map(({ id, source, target }) => `${nameOf(source.id)}>${nameOf(target.id)}${star(id)}`),
    ...sheet.zones.map(({ id, title, associatedTopics }) => `<${title}:${associatedTopics.map(nameOf)}>${star(id)}`),
  ].join(' ')
}

const extensions = makeDefaultLayoutExtensions()

/** Laid out with all structures and drawings, and texts of 6 by 12 units a character. */
export function figureOf({ sheet }: Pick<EditContext, 'sheet'>): SheetFigure {
  return makeTestLayout([extensions]).layOut({ sheet, language: 'en-US' })
}

/** The options that the editor would pass. */
export function optionsFor(context: EditContext): ExecutorOptions & { readonly sheetFigure: SheetFigure } {
  return { sheetFigure: figureOf(context), $T: makeViewerStringTranslator('en-US'), language: 'en-US' }
}

/** The context after the command; null where it doesn't apply. */
export function run<Payload, Options>(
  factory: ExecutorFactory<Payload, Options>,
  context: EditContext | string,
  { payload, ...options }: NoInfer<Partial<ExecutorOptions & Options> & { readonly payload?: Payload }> = {},
): EditContext | null {
  const before = typeof context === 'string' ? contextOf(context) : context
  return factory(before, { ...optionsFor(before), ...(options as Options) })?.(payload as Payload) ?? null
}

/** The sketch after the command; null where it doesn't apply. */
export function sketchAfter<Payload, Options>(...values: Parameters<typeof run<Payload, Options>>): string | null {
  const after = run(...values)
  return after && sketchOf(after)
}
