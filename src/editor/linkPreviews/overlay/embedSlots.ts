/** Which embeds run, by their keys. Each costs as much memory as a page does, so there are few. */
export interface EmbedSlots {
  isLive(key: string): boolean
  /** The one live embed that the person works in. */
  isActive(key: string): boolean
  /** What is live already stays so. */
  setCapacity(capacity: number): void
  /** Fills the free slots in the given order, and answers the keys that got one. */
  autoLoad(keys: readonly string[]): readonly string[]
  /** Always finds a slot. Answers the key that had to give way, and is deferred. */
  userLoad(key: string): string | null
  /** Ends the embed, which doesn't load by itself any more. */
  defer(key: string): void
  /** Null for none. */
  activate(key: string | null): void
  /** Ends all others. Who was deferred stays so: the topic may only be folded. */
  retain(keys: ReadonlySet<string>): void
  releaseAll(): void
}

export function makeEmbedSlots(): EmbedSlots {
  let capacity = 1
  /** Whether each is active; the oldest first. */
  const live = new Map<string, boolean>()
  /** Somebody may have written in these: they give way last, and the one that was used last after all others. */
  const used = new Set<string>()
  const deferred = new Set<string>()

  function defer(key: string): void {
    live.delete(key)
    used.delete(key)
    deferred.add(key)
  }

  function evict(): string | null {
    const keys = [...live.keys()]
    const unused = keys.filter(key => !used.has(key))
    const evicted = [...unused, ...used].find(key => !live.get(key)) ?? keys[0]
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
    defer,
    activate(active) {
      for (const key of live.keys()) live.set(key, key === active)
      if (active === null || !live.has(active)) return
      used.delete(active)
      used.add(active)
    },
    retain(keys) {
      for (const key of live.keys()) if (!keys.has(key)) live.delete(key)
      for (const key of used) if (!live.has(key)) used.delete(key)
    },
    releaseAll() {
      live.clear()
      used.clear()
    },
  }
}

export function embedCapacityForMemory(bytes: number | null): number {
  const gibibytes = (bytes ?? 0) / 2 ** 30
  if (gibibytes >= 7) return 3
  return gibibytes >= 5 ? 2 : 1
}
