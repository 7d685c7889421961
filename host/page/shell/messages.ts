import { button, place } from './elements'

/** Shows one line below the map, until the next one; the empty text clears it. */
export function say(text: string, offer?: { readonly label: string; readonly run: () => void }): void {
  place('status').replaceChildren(...(text ? [text] : []), ...(offer ? [button(offer.label, offer.run)] : []))
}

/** Clears the line if it still says that. */
export function unsay(text: string): void {
  if (place('status').textContent === text) say('')
}

/** Runs what a person asked for, and says why if it fails. */
export const guarded =
  <Args extends unknown[]>(action: (...args: Args) => unknown) =>
  async (...args: Args): Promise<void> => {
    try {
      await action(...args)
    } catch (error) {
      say(error instanceof Error ? error.message : String(error))
    }
  }
