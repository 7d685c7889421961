/*
 * Hands a chart's configuration and its store down the component tree through two Preact contexts.
 * Both hooks go through one lookup, which turns a failure into an error that begins with the
 * hook's name.
 */
import { type Context, createContext } from 'preact'
import { useContext } from 'preact/hooks'
import type { LiveConfig } from './config'
import type { GanttStore } from './store'

export const GANTT_CONFIG_KEY = createKey<LiveConfig>('ganttConfig')
export const GANTT_STORE_KEY = createKey<GanttStore>('ganttStore')

/** The configuration of the chart that the calling component is in. */
export const useGanttConfig = (): LiveConfig =>
  lookUp(
    GANTT_CONFIG_KEY,
    'useGanttConfig',
    'must be called inside Gantt component tree.\nThis lookup is internal to the chart.',
  )

/** The store of the chart that the calling component is in. */
export const useGanttStore = (): GanttStore =>
  lookUp(
    GANTT_STORE_KEY,
    'useGanttStore',
    "must be called during setup.\nCall it in a component below the chart's root.",
  )

function createKey<Value>(displayName: string): Context<Value | null> {
  return Object.assign(createContext<Value | null>(null), { displayName })
}

function lookUp<Value>(key: Context<Value | null>, name: string, whenMissing: string): Value {
  let found: Value | null
  try {
    // Preact's hook throws when no component is rendering; the original error is kept as the
    // cause.
    found = useContext(key)
  } catch (cause) {
    const advice = 'Call it at the top of a component, and keep what it answers.'
    throw new Error(`[Gantt] ${name}() was called in an invalid injection context.\n${advice}`, { cause })
  }
  // Null is the default of both contexts, so it means that no provider above has given a value.
  if (!found) throw new Error(`[Gantt] ${name}() ${whenMissing}`)
  return found
}
