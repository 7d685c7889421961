/*
 * Drives the store of reusable records through small simulated layouts and checks which
 * computations a run really performs. A layout here is a function that opens a run, sets sources,
 * derives records from them and flushes. Laid out again with other input, the store must make anew
 * just what that input reaches, and the logs of computations and of walks show whether it did. The
 * second group does the same for nested walks, which may be skipped whole. Failures are part of
 * both groups: a body that throws skips `flush`, and the next run has to cope with what is left.
 */
import { describe, expect, it } from 'vitest'
import { makeReusabilityHelper } from './reusability'

/**
 * The kinds are `unknown` so that a test can store numbers, texts or objects under the same kind.
 */
interface Records {
  readonly source: unknown
  readonly derived: unknown
  readonly total: unknown
}

function makeStore() {
  const store = makeReusabilityHelper<Records>()
  const computed: string[] = []
  // Logs from within the computation, so a record whose kept value is reused leaves no trace in
  // the log. Plain values go to `store.set` directly and aren't logged.
  const set = (kind: keyof Records, key: string, compute: () => unknown) =>
    store.set(kind, key, () => {
      computed.push(`${kind}:${key}`)
      return compute()
    })
  /** Runs `body` as one run and answers what it computed. */
  const run = (body: () => void): readonly string[] => {
    // Emptied in place because `set` holds on to this very array; the answer is a copy for the
    // same reason, or the next run would empty it too.
    computed.length = 0
    store.begin()
    body()
    // Not reached when `body` throws. The store then takes the run for a failed one at the next
    // `begin`.
    store.flush()
    return [...computed]
  }
  return { store, set, run }
}

describe('the store of reusable records', () => {
  it('computes a record anew exactly when something that it read has changed', () => {
    const { store, set, run } = makeStore()
    const layOut = (a: unknown, b: unknown) =>
      run(() => {
        // The caller passes a new object each time. An equal one must not count as a change, which
        // is why the second layout computes nothing.
        store.set('source', 'a', a)
        store.set('source', 'b', b)
        set('derived', 'a', () => ({ text: store.get('source', 'a') }))
        // `Math.abs` makes different sources give one result: 1 and -1 both lead to 1.
        set('derived', 'b', () => Math.abs(Number(store.get('source', 'b'))))
        set('total', '$', () => [store.get('derived', 'a'), store.get('derived', 'b')])
        set('total', 'constant', () => 1)
      })
    expect(layOut({ x: 1 }, 1)).toEqual(['derived:a', 'derived:b', 'total:$', 'total:constant'])
    expect(layOut({ x: 1 }, 1)).toEqual([])
    expect(layOut({ x: 2 }, 1)).toEqual(['derived:a', 'total:$'])
    // The derived value stays 1, so nobody else hears of the change.
    expect(layOut({ x: 2 }, -1)).toEqual(['derived:b'])
    expect(layOut({ x: 2 }, -1)).toEqual([])
  })

  it('keeps the objects of what did not change inside a changed record', () => {
    const { store, run } = makeStore()
    const layOut = (width: number) =>
      run(() => {
        store.set('source', 'a', width)
        store.set('derived', 'a', () => ({
          size: { width: store.get('source', 'a') },
          views: [
            { id: 'text', spans: [{ text: 'kept' }] },
            { id: 'frame', width: store.get('source', 'a') },
          ],
          byId: new Map([['kept', { x: 1 }]]),
        }))
      })
    layOut(1)
    const former = store.get('derived', 'a') as { views: unknown[]; byId: unknown; size: unknown }
    layOut(2)
    const next = store.get('derived', 'a') as typeof former
    expect(next).not.toBe(former)
    expect(next.size).toEqual({ width: 2 })
    // `toBe` asks for the same object, not an equal one: the first view is kept although its
    // neighbour in the array, which holds the width, had to change.
    expect(next.views[0]).toBe(former.views[0])
    expect(next.views[1]).toEqual({ id: 'frame', width: 2 })
    expect(next.byId).toBe(former.byId)
    // Reuse must build on new objects. Writing the new width into the former record would show
    // here as 2.
    expect(former.size).toEqual({ width: 1 })
  })

  it('puts off what nobody looks at, and then answers with what the run has made', () => {
    const { store, run } = makeStore()
    let shown: { readonly value: unknown } = { value: null }
    const layOut = (source: number) => {
      const computed: string[] = []
      run(() => {
        store.set('source', 'a', source)
        store.setLate('derived', 'a', () => {
          computed.push(`derived ${source}`)
          if (source < 0) throw new Error('broken')
          return { source: store.get('source', 'a') }
        })
        store.set('total', 'a', () => {
          computed.push(`total ${source}`)
          shown = store.slotOf('derived', 'a').readLate()
          return store.get('source', 'a')
        })
      })
      return { computed, shown }
    }
    const first = layOut(1)
    // Has to come before `value` is looked at: that look computes the record and pushes "derived
    // 1" to this same array.
    expect(first.computed).toEqual(['total 1'])
    expect(first.shown.value).toEqual({ source: 1 })
    expect(store.settle()).toBe(false)
    expect(layOut(1).computed).toEqual([])
    // Nobody looks at this one until there is another.
    const second = layOut(2)
    expect(second.computed).toEqual(['total 2'])
    // The start of this run computes what the second one still owes, before the source becomes 3.
    // So the second answer tells of source 2, though it is looked at only afterwards.
    const third = layOut(3)
    expect([first, second, third].map(({ shown: { value } }) => value)).toEqual([1, 2, 3].map(source => ({ source })))

    // What fails late is made anew by the next run.
    store.settle()
    layOut(-1)
    expect(layOut(4).shown.value).toEqual({ source: 4 })
  })

  it('tells readers of a member, and of mere presence, only what concerns them', () => {
    const { store, set, run } = makeStore()
    const layOut = (source: unknown) =>
      run(() => {
        if (source !== undefined) store.set('source', 'a', source)
        store.sweep()
        // `has` goes first because `getMember` needs an existing record. The cast is there because
        // a record of type `unknown` has no member names.
        set('derived', 'member', () => store.has('source', 'a') && store.getMember('source', 'a', 'width' as never))
        set('derived', 'presence', () => store.has('source', 'a'))
      })
    layOut({ width: 1, height: 1 })
    // Only the height differs, and neither reader has asked for it.
    expect(layOut({ width: 1, height: 2 })).toEqual([])
    expect(layOut({ width: 2, height: 2 })).toEqual(['derived:member'])
    expect(store.get('derived', 'presence')).toBe(true)
  })

  it('has what vanished from a run computed anew by its readers', () => {
    const { store, set, run } = makeStore()
    const layOut = (isShown: boolean) =>
      run(() => {
        if (isShown) store.set('source', 'a', 1)
        store.visit('top', '$', () => {
          set('derived', '$', () => store.get('source', 'a') ?? 'gone')
        })
      })
    layOut(true)
    // Computes nothing yet: the walk is skipped, and only `flush` finds that the source wasn't set
    // again. Its reader is told then, and has its turn in the following run.
    layOut(false)
    expect(layOut(false)).toEqual(['derived:$'])
    expect(store.get('derived', '$')).toBe('gone')
    // Finding nothing was noted as a reading too, so the source tells its reader when it returns,
    // ahead of the walk in the same run.
    expect(layOut(true)).toEqual(['derived:$'])
    expect(store.get('derived', '$')).toBe(1)
  })

  it('counts what comes from outside as changed only when it is invalidated between runs', () => {
    const { store, set, run } = makeStore()
    const layOut = () =>
      run(() => {
        set('derived', 'a', () => store.track('image', 'x').value ?? 'loading')
        set('derived', 'b', () => store.track('image', 'y').value ?? 'loading')
      })
    layOut()
    store.track('image', 'x').value = 'picture'
    // Writing `value` tells nobody; it takes `invalidate` to reach the readers.
    expect(layOut()).toEqual([])
    store.invalidate('image', 'x')
    expect(layOut()).toEqual(['derived:a'])
    expect(store.get('derived', 'a')).toBe('picture')
    expect(layOut()).toEqual([])
  })

  it('forgets, in time, what nobody reads any more', () => {
    const { store, set, run } = makeStore()
    const layOut = (text: string) =>
      run(() => {
        store.set('source', 'text', text)
        set('derived', 'size', () => {
          const entry = store.track('measurement', String(store.get('source', 'text')), { whileRead: true })
          entry.value ??= text.length
          return entry.value
        })
      })
    // Each run leaves behind a measurement that nobody reads any more. The limit is 256 plus twice
    // the one entry of the first run, 258, so the flush after length 258, with 259 entries, is the
    // first to drop them.
    for (let length = 0; length < 1000; length++) layOut('x'.repeat(length))
    // Tracking a dropped key makes a fresh entry without a value. Had the old one stayed, it would
    // hold 0.
    expect(store.track('measurement', '').value).toBeUndefined()
    expect(store.track('measurement', 'x'.repeat(999)).value).toBe(999)
  })

  it('misses no change, however many runs have left their notes behind', () => {
    const { store, set, run } = makeStore()
    const keys = Array.from({ length: 40 }, (_, index) => `reader ${index}`)
    for (let step = 0; step < 700; step++) {
      // Gives 0, 1 and 2, changing at steps 300 and 600. Editions of a reader have 8 bits and
      // repeat after 256, so notes on `rare` outlast a full round of them.
      const rare = Math.floor(step / 300)
      // Who is left out for a run gives his number to another.
      const present = keys.filter((_, index) => index !== step % 50)
      run(() => {
        store.set('source', 'often', step)
        store.set('source', 'rare', rare)
        for (const key of present)
          set('derived', key, () => [store.get('source', 'often'), store.get('source', 'rare')])
        // Reads nothing but `rare`, so its single note must still work after lying there for 300
        // runs.
        set('total', '$', () => store.get('source', 'rare'))
      })
      expect(present.map(key => store.get('derived', key))).toEqual(present.map(() => [step, rare]))
      expect(store.get('total', '$')).toBe(rare)
    }
  })

  it('leaves no value behind a failed computation, and serves the next run', () => {
    const { store, set, run } = makeStore()
    let fails = false
    const layOut = () =>
      run(() => {
        store.visit('walk', 'a', () => {
          set('derived', 'a', () => {
            if (fails && store.get('source', 'a') !== 'good') throw new Error('bad value')
            return store.get('source', 'a')
          })
          set('total', 'a', () => store.get('derived', 'a'))
        })
      })
    store.set('source', 'a', 'first')
    layOut()
    fails = true
    // No `flush` follows, so `layOut` begins another run on top of this one. What is set here
    // stays until a flush, and the walk reads "bad".
    store.begin()
    store.set('source', 'a', 'bad')
    expect(layOut).toThrow('bad value')
    // The value of the earlier run, "first", must not survive the failure.
    expect(store.get('derived', 'a')).toBeUndefined()
    fails = false
    expect(layOut()).toEqual(['derived:a', 'total:a'])
  })

  it('tells who found nothing after a failed computation when there is a value at last', () => {
    const { store, set, run } = makeStore()
    const failing = () => {
      throw new Error('bad value')
    }
    const layOut = (source?: () => unknown) =>
      run(() => {
        if (source) set('source', 'a', source)
        set('derived', 'a', () => store.get('source', 'a') ?? 'nothing')
      })
    expect(() => layOut(failing)).toThrow('bad value')
    // The source has no value, but its entry must stay in the table after this run because
    // `derived` has read it. The next layout relies on that note.
    layOut()
    layOut(() => 1)
    expect(store.get('derived', 'a')).toBe(1)
  })

  it('refuses to make a record part of the run from within a computation', () => {
    const { store } = makeStore()
    expect(() => store.set('derived', 'a', () => store.set('source', 'a', 1))).toThrow(
      'Could NOT compute a resuable value when another one is being computed. This may cause consistency issues.',
    )
    // The refused call must not leave the store believing that a computation is still going on.
    expect(store.set('derived', 'a', () => 1)).toBe(1)
  })
})

describe('walks', () => {
  /** Sets a record for each node of a tree, children first, one walk a node. */
  function makeTree() {
    const { store, set, run } = makeStore()
    const walked: string[] = []
    const visit = (id: string): void => {
      store.visit('walk', id, () => {
        walked.push(id)
        // Called by the walk and again by the computation of the total, so that both depend on the
        // list of children.
        const childrenOf = () => store.get('source', `${id}.children`) as readonly string[]
        for (const child of childrenOf()) visit(child)
        // Comes after the visits to the children, whose totals it adds to the node's own size.
        set('total', id, () =>
          childrenOf().reduce((sum, child) => sum + Number(store.get('total', child)), Number(store.get('source', id))),
        )
      })
    }
    const layOut = (
      tree: Readonly<Record<string, readonly string[]>>,
      sizes: Readonly<Record<string, number>> = {},
    ) => {
      walked.length = 0
      const computed = run(() => {
        for (const [id, children] of Object.entries(tree)) {
          store.set('source', `${id}.children`, children)
          store.set('source', id, sizes[id] ?? 1)
        }
        store.sweep()
        visit('root')
      })
      return { walked: [...walked], computed }
    }
    return { store, layOut }
  }

  const TREE = { root: ['a', 'b'], a: ['a1', 'a2'], a1: [], a2: [], b: ['b1'], b1: [] }

  it('are skipped where nothing within them changed', () => {
    const { store, layOut } = makeTree()
    expect(layOut(TREE).walked).toEqual(['root', 'a', 'a1', 'a2', 'b', 'b1'])
    expect(store.get('total', 'root')).toBe(6)
    expect(layOut(TREE)).toEqual({ walked: [], computed: [] })
    // Only the walks around `a2` run again; `a1` and `b` are skipped. The size grows from 1 to 5,
    // and the total from 6 to 10.
    expect(layOut(TREE, { a2: 5 })).toEqual({
      walked: ['root', 'a', 'a2'],
      computed: ['total:a2', 'total:a', 'total:root'],
    })
    expect(store.get('total', 'root')).toBe(10)
    // `b1` wasn't visited itself in this run: it counts as passed because the walk of `b` around
    // it was skipped.
    expect(store.isPassed('walk', 'b1')).toBe(true)
    expect(layOut(TREE, { a2: 5 })).toEqual({ walked: [], computed: [] })
  })

  it('keep the records of a branch that moves, and drop those of one that is gone', () => {
    const { store, layOut } = makeTree()
    layOut(TREE)
    const moved = layOut({ root: ['a', 'b'], a: ['a1'], a1: [], a2: [], b: ['b1', 'a2'], b1: [] })
    // The total of `a2` isn't computed again: `a` puts its walk in doubt, and `b` meets it before
    // anything is swept. The root still sums to 6, but the totals of `a` and `b` have become 2 and
    // 3.
    expect(moved.computed).toEqual(['total:a', 'total:b', 'total:root'])
    const removed = layOut({ root: ['a'], a: ['a1'], a1: [] })
    expect(removed.computed).toEqual(['total:root'])
    expect(store.get('total', 'root')).toBe(3)
    expect(store.get('total', 'a2')).toBeUndefined()
    expect(store.get('total', 'b')).toBeUndefined()
  })

  it('keep a record that one of them drops and another puts off', () => {
    const { store, run } = makeStore()
    const layOut = (place: string) =>
      run(() => {
        store.set('source', 'place', place)
        for (const id of ['a', 'b']) {
          store.visit('walk', id, () => {
            if (store.get('source', 'place') === id) store.setLate('total', 'branch', () => id)
          })
          // Drops the record that walk `a` no longer makes before walk `b` puts it off. `flush`
          // then finds it among the dropped ones and must leave it in the table, though it has no
          // value yet.
          store.sweep()
        }
      })
    layOut('a')
    store.settle()
    layOut('b')
    // `has` is asked first, while the record is still owed; `get` then computes it.
    expect([store.has('total', 'branch'), store.get('total', 'branch')]).toEqual([true, 'b'])
  })

  it('keep a branch that moved in a run that failed afterwards', () => {
    const { store, run } = makeStore()
    const layOut = (parent: string, fails = false) =>
      run(() => {
        store.set('source', 'parent', parent)
        // Comes before the walks, so a branch that the failed run left in doubt would be lost
        // here. `begin` has to clear it of doubt, as that run met it under `b`.
        store.sweep()
        for (const id of ['a', 'b']) {
          store.visit('walk', id, () => {
            if (store.get('source', 'parent') !== id) return
            store.visit('walk', 'branch', () => void store.set('total', 'branch', () => 1))
          })
        }
        if (fails) throw new Error('failed')
      })
    layOut('a')
    expect(() => layOut('b', true)).toThrow('failed')
    // Both walks are up to date and skipped, so nothing visits the branch again to rescue it.
    layOut('b')
    expect(store.get('total', 'branch')).toBe(1)
  })
})
