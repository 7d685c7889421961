/** Asks the host's server; fails with its words. */
export async function post<Answer>(path: string, body: object | Blob, headers: Record<string, string> = {}) {
  const response = await fetch(path, {
    method: 'POST',
    headers,
    body: body instanceof Blob ? body : JSON.stringify(body),
  })
  if (!response.ok) throw new Error(await response.text())
  return (await response.json()) as Answer
}
