/*
 * Starts a virtual display, then a WebDriver server on it, then a browser session, and wraps the
 * session's address in functions that each send one request. Each step needs the one before: the
 * driver is given the display's number, and a session can be asked for once the driver answers.
 * The started programs and their temporary folder are shared with `close`, which callers must run
 * at the end.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { vi } from 'vitest'
import type { Point } from '../../src/basics/geometry/point'

/** A window of WebKitGTK on a display of its own, spoken to in plain WebDriver. */
export interface WebKit {
  /** Ends when the page has loaded. */
  go(address: string): Promise<void>
  /** Runs the function in the topmost page; its arguments and its result travel as JSON. */
  run<Args extends unknown[], Result>(action: (...args: Args) => Result, ...args: Args): Promise<Awaited<Result>>
  click(point: Point): Promise<void>
  /** Presses a key for each character; `keys` has those that write none. */
  type(text: string): Promise<void>
  /** A PNG of the page, in base64. */
  screenshot(): Promise<string>
  close(): Promise<void>
}

export const keys = { enter: '\uE007', tab: '\uE004', escape: '\uE00C', arrowDown: '\uE015' }

const PATIENCE = 100_000

export async function startWebKit(): Promise<WebKit> {
  const home = mkdtempSync(join(tmpdir(), 'webkit-'))
  const programs: ChildProcess[] = []
  // Ends the programs last to first, so the driver and its browser go before the display they draw
  // on. The folder goes when nothing started here writes to it any more.
  async function close(): Promise<void> {
    for (const program of programs.reverse()) await endWithChildren(program)
    rmSync(home, { recursive: true, force: true, maxRetries: 5 })
  }
  function start(name: string, args: readonly string[], settings: object = {}) {
    const env = { ...process.env, XDG_CACHE_HOME: home, XDG_DATA_HOME: home, ...settings }
    // Detached makes the program lead a process group of its own, which `endWithChildren` needs to
    // end its children too.
    const program = spawn(name, args, { detached: true, stdio: ['ignore', 'pipe', 'ignore'], env })
    programs.push(program)
    return program
  }

  try {
    const screen = start('Xvfb', ['-displayfd', '1', '-nolisten', 'tcp', '-screen', '0', '1280x900x24'])
    // Xvfb picks a free display itself and writes its number to descriptor 1, its standard output:
    // "99" and a line break become `:99` below.
    const [display] = await once(screen.stdout, 'data', { signal: AbortSignal.timeout(PATIENCE) })
    const port = await freePort()
    // Nobody reads the driver's output, so it is drained; a full pipe could block the driver.
    start('WebKitWebDriver', [`--port=${port}`, '--host=127.0.0.1'], { DISPLAY: `:${Number(display)}` }).stdout.resume()
    const driver = `http://127.0.0.1:${port}`
    // Requests fail until the driver listens, so this one is repeated until it succeeds.
    await vi.waitFor(() => ask(`${driver}/status`), PATIENCE)
    const { sessionId } = await ask<{ sessionId: string }>(`${driver}/session`, { capabilities: {} })
    const session = `${driver}/session/${sessionId}`
    await ask(`${session}/timeouts`, { script: PATIENCE })
    await ask(`${session}/window/rect`, { width: 1200, height: 840 })
    return { ...windowOf(session), close }
  } catch (error) {
    // The caller gets no `close` when the start fails, so what already runs has to end here.
    await close()
    throw error
  }
}

function windowOf(session: string): Omit<WebKit, 'close'> {
  const perform = (type: string, actions: readonly object[]) =>
    ask<void>(`${session}/actions`, { actions: [{ type, id: type, actions }] })
  return {
    go: url => ask(`${session}/url`, { url }),
    // Only the source of the function travels, so it can't use variables from around it. If it
    // returns a promise, WebDriver waits for its result.
    run: (action, ...args) => ask(`${session}/execute/sync`, { script: `return (${action})(...arguments)`, args }),
    click: ({ x, y }) =>
      perform('pointer', [
        { type: 'pointerMove', x: Math.round(x), y: Math.round(y) },
        { type: 'pointerDown', button: 0 },
        { type: 'pointerUp', button: 0 },
      ]),
    // Spreading goes by code points, so an emoji stays one key; "ab" becomes a down, a up, b down,
    // b up.
    type: text =>
      perform(
        'key',
        [...text].flatMap(value => ['keyDown', 'keyUp'].map(type => ({ type, value }))),
      ),
    screenshot: () => ask(`${session}/screenshot`),
  }
}

/**
 * Without a body this is a GET, with one a POST. WebDriver wraps results and errors alike in
 * `value`.
 */
async function ask<Value>(address: string, body?: object): Promise<Value> {
  const response = await fetch(address, body && { method: 'POST', body: JSON.stringify(body) })
  const { value } = await response.json()
  if (!response.ok) throw new Error(`WebKit: ${value.error}: ${value.message}`)
  return value
}

/**
 * Port 0 lets the system choose. The port is returned after the server has closed, so that the
 * driver can bind it.
 */
async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  await once(server.close(), 'close')
  return port
}

/** The program leads a process group, which the browser and its helpers are in. */
async function endWithChildren(program: ChildProcess): Promise<void> {
  // A program that never started or has already ended sends no further exit event, and waiting for
  // one would hang.
  if (!program.pid || program.exitCode !== null || program.signalCode !== null) return
  process.kill(-program.pid)
  await once(program, 'exit')
}
