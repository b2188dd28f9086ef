import { defineConfig } from '@playwright/test';
import { findBrowser } from './host/platform/findBrowser.mjs';

/** End-to-end tests run against the built program, in the browser of this computer. */
export default defineConfig({
  testDir: 'test',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  // A busy computer is no fault of the program: only what stands still fails.
  timeout: 300_000,
  expect: { timeout: 120_000 },
  // What fails once and then passes is named as flaky.
  retries: 1,
  use: {
    viewport: { width: 1400, height: 900 },
    screenshot: 'only-on-failure',
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: findBrowser() ?? undefined,
      // No request leaves this computer, whoever makes it.
      args: [
        '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost, EXCLUDE *.localhost',
      ],
    },
  },
});
