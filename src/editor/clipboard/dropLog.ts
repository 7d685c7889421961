/** Hosts follow a drop that they started by the lines that name its id. Other drops leave no lines. */
export function logExternalDrop(dropId: string | null | undefined, stage: string, detail = ''): void {
  if (dropId) console.info(`[ExternalDrop] id=${dropId} stage=${stage} ${detail}`)
}
