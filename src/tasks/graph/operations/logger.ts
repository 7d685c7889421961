/**
 * Turns log calls into records and hands those that reach a logger's level to its sink. A logger's
 * settings are fixed when it is made; a child is a new logger with the same options and merged
 * context. The library shares one replaceable logger, which writes nothing until it is configured
 * with a level.
 */
const levelNumbers = { debug: 0, info: 1, warn: 2, error: 3, silent: 4 } as const

export type LogLevel = keyof typeof levelNumbers

export type LogContext = Readonly<Record<string, unknown>>

export interface LogMetadata extends LogContext {
  readonly prefix?: string
  readonly ctx?: LogContext
}

export interface LogRecord extends LogMetadata {
  /** When it was written. */
  readonly ts: number
  readonly level: LogLevel
  readonly msg: string
}

export interface LogSink {
  write(record: LogRecord): void
}

export const noopSink: LogSink = { write: () => {} }

export interface LoggerOptions {
  readonly level?: LogLevel
  readonly sink?: LogSink
  readonly prefix?: string
  readonly context?: LogContext
}

type Log = (msg: string, meta?: LogMetadata) => void

export interface Logger {
  readonly level: LogLevel
  shouldLog(level: LogLevel): boolean
  log(level: LogLevel, msg: string, meta?: LogMetadata): void
  readonly debug: Log
  readonly info: Log
  readonly warn: Log
  readonly error: Log
  /** A logger like this one, with more context. */
  child(context: LogContext): Logger
}

/** Silent unless told otherwise. */
export function createLogger(options: LoggerOptions = {}): Logger {
  const { level: ownLevel = 'silent', sink = noopSink, prefix, context } = options
  // At level warn (2), error (3) passes and info (1) doesn't; silent (4) stops all four shorthand
  // methods.
  const shouldLog = (level: LogLevel) => levelNumbers[level] >= levelNumbers[ownLevel]
  const log: Logger['log'] = (level, msg, meta = {}) => {
    if (!shouldLog(level)) return
    // The call wins over the logger: its prefix replaces the logger's, and context { a: 1, b: 1 }
    // with ctx { b: 2 } gives { a: 1, b: 2 }.
    sink.write({
      ts: Date.now(),
      level,
      msg,
      ...meta,
      ...(prefix && !meta.prefix ? { prefix } : {}),
      ...(context || meta.ctx ? { ctx: { ...context, ...meta.ctx } } : {}),
    })
  }
  return {
    level: ownLevel,
    shouldLog,
    log,
    debug: (msg, meta) => log('debug', msg, meta),
    info: (msg, meta) => log('info', msg, meta),
    warn: (msg, meta) => log('warn', msg, meta),
    error: (msg, meta) => log('error', msg, meta),
    child: more => createLogger({ ...options, context: { ...context, ...more } }),
  }
}

const moduleContext = { module: 'task-graph' }

/** What the task library logs through. */
export let logger = createLogger().child(moduleContext)

/** Replaces the library's logger, and answers the new one. */
export function configureLogger(options: LoggerOptions & { readonly ctx?: LogContext } = {}): Logger {
  const { level, sink, prefix = '[task-graph]', context, ctx } = options
  // Starts from the defaults, not from the logger it replaces, so leaving out the level means
  // silent again. Importers see the new logger through the live binding, but a reference or child
  // kept from before goes on with the old settings.
  logger = createLogger({ level, sink, prefix, context: { ...moduleContext, ...context, ...ctx } })
  return logger
}
