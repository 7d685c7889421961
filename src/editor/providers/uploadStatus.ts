import { filter, firstValueFrom, map } from 'rxjs'
import { type Publisher, publisher } from '../../toolkit/streams/streams'

/**
 * How far the host is with uploading the files of the document, by their paths among the document's resources. The map
 * is replaced with every change.
 */
export const status$: Publisher<ReadonlyMap<string, string>> = publisher<ReadonlyMap<string, string>>(new Map())

/** The host says "pending", "succeeded" or "failed". */
export function setZuqUploadStatus(key: string, status: string): void {
  status$.next(new Map(status$.value).set(key, status))
}

export function getZuqUploadStatus(key: string): string | undefined {
  return status$.value.get(key)
}

/** Waits until the upload has succeeded or failed. */
export function awaitZuqUploadTerminal(key: string): Promise<'succeeded' | 'failed'> {
  return firstValueFrom(
    status$.pipe(
      map(statuses => statuses.get(key)),
      filter(status => status === 'succeeded' || status === 'failed'),
    ),
  )
}
