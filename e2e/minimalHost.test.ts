/*
 * Follows a map in the minimal host from its first save in localStorage through a typed subtopic
 * to a reload.
 */
import { expect, test } from 'vitest'
import { openHost } from './openHost'

test('the minimal host opens a map, takes an edit and has it again after a reload', async ({ onTestFinished }) => {
  const { page, url, errors, close } = await openHost()
  // Closes the browser and the server even if an expectation fails.
  onTestFinished(close)
  const title = (text: string) => page.frameLocator('iframe').locator('svg foreignObject', { hasText: text })
  await page.goto(`${url}minimal.html`)
  await expect.poll(() => page.evaluate(() => localStorage.content)).toContain('"theme"')
  await title('My map').waitFor()
  await page.getByText('Add a subtopic').click()
  await page.frameLocator('iframe').locator('[contenteditable]:focus', { hasText: 'Main Topic' }).waitFor()
  await page.keyboard.type('Kept\n')
  // Reloading before the edit is stored could lose it.
  await expect.poll(() => page.evaluate(() => localStorage.content)).toContain('Kept')
  await page.reload()
  await title('Kept').waitFor()
  expect(errors).toEqual([])
})
