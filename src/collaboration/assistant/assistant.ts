/*
 * Turns the host's commands into tasks and sends what comes of them back through the port.
 * Applying, undoing and the questions about the map go through one queue: the target is noted when
 * the command arrives, the earlier tasks finish, and the task then gets the adapter for that
 * target if it is still shown. The lookup of a decoration's picture touches no map and runs beside
 * the queue. Local editors share one set of undo anchors, which `follow` feeds with history
 * entries, so an editor must be followed before its steps can be undone.
 */
import { selectedTopicsFrom } from '../../editing/context/selections'
import type { Collaboration } from '../collaboration'
import type { CoEditor, EditorPort } from '../editorPort'
import type { AssistantCommands } from '../hostMessages'
import type { ChatbotAdapter } from './chatbotAdapter'
import { makeLocalUndoAnchors } from './localUndoAnchors'
import type { ChatbotTarget } from './toolResults'

/** The page's side of the talk with the host's assistant. Every command is answered, whatever goes wrong. */
export interface Assistant {
  readonly commands: { readonly [Name in keyof AssistantCommands]: (payload: AssistantCommands[Name]) => void }
  /** For each editor that is shown. */
  follow(editor: CoEditor): void
}

export function makeAssistant(port: EditorPort, { currentSync }: Pick<Collaboration, 'currentSync'>): Assistant {
  const { send } = port
  // A change in the anchors can alter earlier answers about undoing, hence the message to the
  // host.
  const anchors = makeLocalUndoAnchors(() => send('ChatbotUndoStackChanged', {}))
  // The tail of the queue. It doesn't reject, as `enqueue` ends each link with a catch.
  let lastTask: Promise<unknown> = Promise.resolve()

  // Null without an editor. Both parts are compared by identity, so a map that begins to be
  // co-edited is another target even in the same editor.
  function currentTarget(): ChatbotTarget | null {
    const editor = port.currentEditor()
    const sync = currentSync()
    return editor && { editor, sync, isCurrent: () => port.currentEditor() === editor && currentSync() === sync }
  }

  /**
   * Tasks run one after the other, each on the map that was shown when it arrived. `answer` gets the task's result, or
   * that of `otherwise`: with no error when the map is no longer shown.
   */
  function enqueue<Result>(
    name: string,
    task: (adapter: ChatbotAdapter, target: ChatbotTarget) => Result | Promise<Result>,
    otherwise: (error?: unknown) => Result,
    answer: (result: Result) => void,
  ): void {
    // Read now and not in `run`: a command that waits behind a slow one would otherwise work on
    // whatever map is shown by then.
    const target = currentTarget()
    async function run(): Promise<Result> {
      try {
        // Inside the try, so that a failed import is answered as well. The target is checked after
        // it, since the map may change during the loading.
        const { chatbotAdapterFor } = await import('./toolResults')
        return target?.isCurrent() ? await task(chatbotAdapterFor(target, anchors), target) : otherwise()
      } catch (error) {
        console.error(`[chatbot] ${name}`, error)
        return otherwise(error)
      }
    }
    // The catch is for an `answer` that throws. Without it the tail would stay rejected, and `run`
    // would be skipped for later commands.
    lastTask = lastTask
      .then(run)
      .then(answer)
      .catch(error => console.error('[chatbot] bridge task failed', error))
  }

  const commands: Assistant['commands'] = {
    ApplyChatbotToolEnd(result) {
      const { requestId, toolCallId } = result
      enqueue(
        'apply threw',
        async (adapter, target) => (await import('./toolResults')).applyChatbotToolResult(result, target, adapter),
        error => ({ landed: false, dropReason: error ? 'ApplyFailed' : 'DocumentChanged' }) as const,
        outcome => send('ChatbotApplyResult', { requestId, toolCallId, ...outcome }),
      )
    },

    // Each message is judged by itself: if the last steps are a and b, then [a, b] and [b] can be
    // undone, but [a] can't.
    ChatbotCanUndoBatch({ requestId, messages }) {
      enqueue(
        'canUndo threw',
        ({ canUndo }) =>
          (messages ?? []).map(({ localId, undoItemIds }) => ({ localId, canUndo: canUndo(undoItemIds ?? []) })),
        () => [],
        results => send('ChatbotCanUndoBatchResult', { requestId, results }),
      )
    },

    // Of three ids with two taken back, `undone` is false and `undoneCount` is 2. An empty list
    // counts as not undone.
    ChatbotUndo({ requestId, undoItemIds }) {
      const ids = undoItemIds ?? []
      enqueue(
        'undo threw',
        adapter => undoSteps(adapter, ids),
        () => 0,
        undoneCount =>
          send('ChatbotUndoResult', { requestId, undone: ids.length > 0 && undoneCount === ids.length, undoneCount }),
      )
    },

    GetChatbotContext({ requestId }) {
      enqueue<ReturnType<typeof contextOf> | { readonly error: string }>(
        'context failed',
        contextOf,
        (error = new Error('No open document')) => ({ error: String(error) }),
        context => send('ChatbotContextResult', { requestId, ...context }),
      )
    },

    // A catalogue that can't be read gives the same null as a picture that isn't found.
    async ResolveChatbotDecorationAsset({ requestId, ...query }) {
      const assetPath = await import('./decorationAssets')
        .then(({ resolveDecorationAssetPath }) => resolveDecorationAssetPath(query))
        .catch(error => {
          console.error('[chatbot] decoration catalog unreadable', error)
          return null
        })
      send('ChatbotDecorationAssetResult', { requestId, assetPath })
    },
  }

  return { commands, follow: editor => void editor.$historyHead.subscribe(anchors.observe) }
}

/** From the last to the first, until one is not the last step. Answers how many were taken back. */
function undoSteps(adapter: ChatbotAdapter, ids: readonly string[]): number {
  // The index of the first id that is stuck is also the number of steps taken back before it: for
  // [a, b, c] with a stuck, c and b go and the index is 2. Each id is checked only once the later
  // ones are undone, as it isn't the last step before.
  const stuck = [...ids].reverse().findIndex(id => !adapter.canUndo([id]) || !adapter.undoLastStep())
  return stuck < 0 ? ids.length : stuck
}

function contextOf(adapter: ChatbotAdapter, { editor }: ChatbotTarget) {
  const state = adapter.currentState()
  const selectedTopicIds = selectedTopicsFrom(editor.getCurrentSheetState().$selection.value)
  return { sheetId: editor.$currentSheetId.value, selectedTopicIds, ...state }
}
