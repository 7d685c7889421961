import type { Nodes, Root } from 'mdast'
import { areWithinWords } from '../parsing/signsWithinWords'
import { allNodesWithin, writtenTextOf } from '../parsing/syntaxTree'

/** Code has "__name__" and "calls[0](event)", and mail programs write "Ann <ann@a.b>" and "here<https://a.b>". */
export function keepForeignSigns(tree: Root, source: string): void {
  for (const node of allNodesWithin(tree)) {
    if (node.type !== 'link' && node.type !== 'strong' && node.type !== 'emphasis' && node.type !== 'delete') continue
    const value = writtenTextOf(node, source)
    const before = source.charAt((node.position?.start.offset ?? 0) - 1)
    const isCall = node.type === 'link' && value.startsWith('[') && /\w/.test(before) && !/[/:#]/.test(node.url)
    const isAddress = value.startsWith('<') && (/\S/.test(before) || value.includes('@'))
    const isText = isCall || /^__\w+__$/.test(value) || (node.type !== 'link' && hasSignsOfItsOwn(node, source))
    if (isText) Object.assign(node, { type: 'text', value, children: [] })
    else if (isAddress) node.children = [{ type: 'text', value }]
  }
}

/** Whether stars, underscores and the like belong to a formula, a path or a program, and mark nothing. */
function hasSignsOfItsOwn(node: Nodes, source: string): boolean {
  const { type, position: { start, end } = {} } = node
  const written = source.slice(start?.offset, end?.offset)
  const before = source.charAt((start?.offset ?? 0) - 1) || ' '
  const after = source.slice(end?.offset, (end?.offset ?? 0) + 4)
  return (
    // "key=*value*", "C:\_old_"
    (type === 'emphasis' && /[$%&)=@\\\]^]/.test(before)) ||
    areWithinWords(node, source) ||
    // "/*set it*/"
    (/^[\w/]{2}/.test(before + after) && /\s|^\*\w\*$/.test(written)) ||
    // "count(*), sum(*)", "**/dist/**"
    /^\*+(\)|\/([\w./*-]*\/\*+$|\s))/.test(written) ||
    // "a/*/b.*"
    /^\/\*+\//.test(before + written) ||
    // "__init__.py"
    (written.startsWith('_') && /^[.(](\*{0,2}\w|\))/.test(after)) ||
    // "*.*", "*_*"
    (type === 'emphasis' && /^[!-/:-@[-`{-~]+$/.test(written))
  )
}
