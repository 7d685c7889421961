import type { List, Paragraph, Root, RootContent } from 'mdast'
import { writtenTextOf } from '../parsing/syntaxTree'

/** The tree of a Markdown text with each list below the line that heads it: people and assistants don't indent it. */
export function withHeadedLists(tree: Root, source: string): Root {
  const children: RootContent[] = []
  for (const node of tree.children) {
    const head = children.at(-1)
    if (node.type === 'list' && !isLoneStep(node) && head?.type === 'paragraph' && isHead(head, source)) {
      children.splice(-1, 1, { type: 'list', children: [{ type: 'listItem', children: [head, node] }] })
    } else children.push(node)
  }
  return { ...tree, children }
}

/** Code follows it, and then the next step. */
const isLoneStep = ({ ordered, children }: List) => ordered && children.length === 1

/** One bold line, or a text that ends with a colon, which may be bold itself. */
const isHead = (paragraph: Paragraph, source: string) =>
  (paragraph.children.length === 1 && paragraph.children[0]?.type === 'strong') ||
  /[:：][*_]*\s*$/.test(writtenTextOf(paragraph, source))
