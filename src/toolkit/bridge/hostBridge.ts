import { envelopeOf } from './envelope'

// The way from the page to the host app: events that the page sends and forgets, and requests that the host answers.

/** What the host puts into the page. */
interface HostObject {
  toNative(envelope: string): void
}

interface PendingRequest {
  readonly resolve: (result: unknown) => void
  readonly reject: () => void
}

// Pages that work without a host (and tests outside a page) have neither address nor host object.
const bridgeToken =
  typeof location === 'undefined' ? '' : (new URLSearchParams(location.search).get('bridgeToken') ?? '')

const pendingRequests = new Map<number, PendingRequest>()
let nextRequestId = 0

function hostObject(): HostObject | null {
  return (globalThis as { readonly Native?: HostObject }).Native ?? null
}

/** Sends an event. Without a host it is dropped. */
export function toNative(name: string, payload: object = {}): void {
  send(name, payload, bridgeToken)
}

/** The same for the note page, whose events never carry the token. */
export function toNativeWithoutToken(name: string, payload: object): void {
  send(name, payload, '')
}

function send(name: string, payload: object, token: string): void {
  hostObject()?.toNative(envelopeOf(name, payload, token))
}

/**
 * Asks the host for something. Fails without a value when the host says that it failed; a request that the host never
 * answers stays open.
 */
export function toNativeAsync(name: string, payload: object = {}): Promise<unknown> {
  const requestId = nextRequestId++
  return new Promise((resolve, reject) => {
    pendingRequests.set(requestId, { resolve, reject: () => reject() })
    toNative(name, { requestId, ...payload })
  })
}

/** Takes the host's answer to a request. Unknown ids and second answers are ignored. */
export function resolveNativeCallback(requestId: number, success?: boolean, result?: unknown): void {
  const request = pendingRequests.get(requestId)
  if (!request) return
  pendingRequests.delete(requestId)
  if (success === true) request.resolve(result)
  else request.reject()
}

/** Whether the host gave the page a token. Without one, no web page is embedded. */
export function isBridgeIsolated(): boolean {
  return bridgeToken !== ''
}
