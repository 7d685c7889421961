/*
 * Holds the style copied last and lends it to the commands for copying and pasting styles. A copy
 * stores its style here and sends it to the host as JSON.
 */
import { makeExecutorForCopyingStyle, makeExecutorForPastingStyle } from '../../editing/styles/copyingStyles'
import type { PortableStyle } from '../../editing/styles/portableStyle'
import type { Action } from '../actions/runOperations'
import { emitDisabledActionsUpdate, requireEditor } from '../pageState'

/** It outlives documents. */
let portableStyle: PortableStyle | undefined

export const makeCrumbExecutorForCopyingStyle: Action = (context, options) => {
  const copy = makeExecutorForCopyingStyle(context, options)
  if (!copy) return null
  return () => {
    const result = copy()
    if (result.portableStyle) {
      updatePortableStyle(result.portableStyle)
      requireEditor().send('UpdatePortableStyle', { content: JSON.stringify(result.portableStyle) })
    }
    return result
  }
}

/**
 * The stored style is added on each call, so a paste goes by the latest one, copied or imported.
 */
export const makeCrumbExecutorForPastingStyle: Action = (context, options) =>
  makeExecutorForPastingStyle({ ...context, portableStyle }, options)

export function updatePortableStyle(style: PortableStyle): void {
  portableStyle = style
  emitDisabledActionsUpdate()
}
