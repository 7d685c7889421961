/** Which embeds run, by their keys. Each costs as much memory as a page does, so there are few. */
export interface EmbedSlots {
  isLive(key: string): boolean
  /** The one live embed that the person works in. */
  isActive(key: string): boolean
  /** What is live already stays so. */
  setCapacity(capacity: number): void
  /** Fills the free slots in the given order, and answers the keys that got one. */
  autoLoad(keys: readonly string[]): readonly string[]
  /** Always finds a slot. Answers the key that had to give way; that one doesn't load by itself any more. */
  userLoad(key: string): string | null
  /** Null for none. */
  activate(key: string | null): void
  /** Forgets all other keys. */
  retain(keys: ReadonlySet<string>): void
  releaseAll(): void
}

export function makeEmbedSlots(): EmbedSlots {
  let capacity = 1
  /** Whether each is active; those that were used last are at the end. */
  const live = new Map<string, boolean>()
  const deferred = new Set<string>()

  function defer(key: string): void {
    live.delete(key)
    deferred.add(key)
  }

  function evict(): string | null {
    const keys = [...live.keys()]
    const evicted = keys.find(key => !live.get(key)) ?? keys[0]
    if (evicted === undefined) return null
    defer(evicted)
    return evicted
  }

  return {
    isLive: key => live.has(key),
    isActive: key => live.get(key) === true,
    setCapacity(wanted) {
      capacity = Math.max(1, wanted)
    },
    autoLoad(keys) {
      const loaded = keys
        .filter(key => !live.has(key) && !deferred.has(key))
        .slice(0, Math.max(0, capacity - live.size))
      for (const key of loaded) live.set(key, false)
      return loaded
    },
    userLoad(key) {
      deferred.delete(key)
      if (live.has(key)) return null
      const evicted = live.size >= capacity ? evict() : null
      live.set(key, false)
      return evicted
    },
    activate(active) {
      // Somebody may have written in it: those that nobody has used give way before.
      if (active !== null && live.delete(active)) live.set(active, true)
      for (const key of live.keys()) live.set(key, key === active)
    },
    retain(keys) {
      for (const key of live.keys()) if (!keys.has(key)) live.delete(key)
      for (const key of deferred) if (!keys.has(key)) deferred.delete(key)
    },
    releaseAll: () => live.clear(),
  }
}

export function embedCapacityForMemory(bytes: number | null): number {
  const gibibytes = (bytes ?? 0) / 2 ** 30
  if (gibibytes >= 7) return 3
  return gibibytes >= 5 ? 2 : 1
}
