import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findChromium } from './scripts/chromium.ts'

// Dates and number texts in tests must not depend on the machine they run on.
process.env.TZ = 'Europe/Berlin'
process.env.LANG = 'en_US.UTF-8'

const chromium = findChromium()

// Tests wait for conditions, and end as soon as those hold: the limits only have to outlast a busy machine.
const limits = { testTimeout: 300_000, hookTimeout: 120_000, expect: { poll: { timeout: 40_000 } } }

export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'node',
          environment: 'node',
          include: ['{src,host,scripts}/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts'],
          ...limits,
        },
      },
      {
        // Drives the pages that `npm run build` made.
        test: {
          name: 'pages',
          environment: 'node',
          include: ['e2e/**/*.test.ts'],
          ...limits,
        },
      },
      {
        test: {
          name: 'browser',
          include: ['src/**/*.browser.test.ts'],
          ...limits,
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
