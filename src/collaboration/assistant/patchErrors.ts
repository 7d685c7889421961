import type { ChatbotDropReason } from '../hostMessages'

/** A patch that breaks a rule, or that fails or changes nothing. The map is as it was. */
export class ChatbotPatchError extends Error {
  override readonly name = 'ChatbotPatchError'
  constructor(
    readonly code: 'invalidPatch' | 'applyFailed',
    message: string,
  ) {
    super(message)
  }
}

/** It is too late for a result: another map is shown, or its time is up. */
export class ChatbotCommitRefused extends Error {
  override readonly name = 'ChatbotCommitRefused'
  constructor(readonly reason: ChatbotDropReason) {
    super(`Chatbot commit refused: ${reason}`)
  }
}
