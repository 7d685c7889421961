/** Resolves when the browser has put on the screen what is in the page now. */
export const painted = (frame: Window): Promise<void> =>
  new Promise(resolve => frame.requestAnimationFrame(() => frame.setTimeout(resolve, 0)))

export const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

export async function openFrame(address: string): Promise<HTMLIFrameElement> {
  const frame = document.createElement('iframe')
  frame.style.cssText = 'width: 1200px; height: 800px; border: 0'
  frame.src = address
  await new Promise(resolve => {
    frame.addEventListener('load', resolve, { once: true })
    document.body.replaceChildren(frame)
  })
  return frame
}
