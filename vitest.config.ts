import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findChromium } from './scripts/chromium.ts'

// Dates and number texts in tests must not depend on the machine they run on.
process.env.TZ = 'Europe/Berlin'
process.env.LANG = 'en_US.UTF-8'

const chromium = findChromium()

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'node',
          environment: 'node',
          include: ['{src,host,scripts}/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts'],
          // Random edits are many; a busy machine takes its time over them.
          testTimeout: 30_000,
        },
      },
      {
        // Drives the pages that `npm run build` made.
        test: {
          name: 'pages',
          environment: 'node',
          include: ['e2e/**/*.test.ts'],
          // Tests wait for conditions, and end as soon as those hold: the limits only have to outlast a busy machine.
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
      {
        test: {
          name: 'browser',
          include: ['src/**/*.browser.test.ts'],
          expect: { poll: { timeout: 10_000 } },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: { executablePath: chromium, args: ['--lang=en-US'] },
              contextOptions: { locale: 'en-US', timezoneId: 'Europe/Berlin' },
            }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
})
