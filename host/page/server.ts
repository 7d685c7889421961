/** Asks the host's server; fails with its words. */
export async function post<Answer>(path: string, body: object | Blob, headers: Record<string, string> = {}) {
  const response = await fetch(path, {
    method: 'POST',
    headers,
    body: isBlob(body) ? body : JSON.stringify(body),
  })
  if (!response.ok) throw new Error(await response.text())
  return (await response.json()) as Answer
}

/** A file from an event of a framed page, such as a paste, is no instance of this page's `Blob`. */
function isBlob(body: object): body is Blob {
  return 'arrayBuffer' in body
}
