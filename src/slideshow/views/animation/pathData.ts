import { interpolateAt } from '../../../basics/numbers'

/**
 * The SVG path data between two outlines, for a progress from 0 to 1. Outlines whose commands or arc flags differ
 * have nothing between them: one gives way to the other at half time.
 */
export function blendPathData(from: string, to: string): (progress: number) => string {
  const [start, end] = [tokensOf(from), tokensOf(to)]
  const areAlike =
    start.length === end.length &&
    start.every((token, i) => (typeof token === 'number' ? typeof end[i] === 'number' : token === end[i]))
  if (!areAlike) return progress => (progress < 0.5 ? from : to)
  return progress => {
    const between = interpolateAt(progress)
    const blend = (token: Token, i: number) =>
      typeof token === 'number' ? Number(between(token, Number(end[i])).toFixed(3)) : token
    return start.map(blend).join(' ')
  }
}

/** Coordinates are numbers; commands and flags, which can't be blended, are texts. */
type Token = number | string

const NUMBER = /^[\s,]*([-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?)/i
// Flags need nothing between them: "a5 5 0 019 9" is well formed.
const FLAG = /^[\s,]*([01])/
const ARC_ARGUMENTS = [NUMBER, NUMBER, NUMBER, FLAG, FLAG, NUMBER, NUMBER]

function tokensOf(pathData: string): Token[] {
  const tokens: Token[] = []
  for (const [, command = '', argumentText = ''] of pathData.matchAll(/([achlmqstvz])([^achlmqstvz]*)/gi)) {
    tokens.push(command)
    const patterns = command.toLowerCase() === 'a' ? ARC_ARGUMENTS : [NUMBER]
    for (let i = 0, rest = argumentText; ; i++) {
      const pattern = patterns[i % patterns.length]!
      const match = pattern.exec(rest)
      if (!match) break
      tokens.push(pattern === FLAG ? match[1]! : Number(match[1]))
      rest = rest.slice(match[0].length)
    }
  }
  return tokens
}
