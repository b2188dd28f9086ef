import { register } from 'node:module';
import { defineConfig } from '@playwright/test';
import { findBrowser } from './host/platform/findBrowser.mjs';

register('./test/binaryFiles.mjs', import.meta.url);

const SIMULATED_HOURS = '**/watches.spec.ts';

/** End-to-end tests run against the built program, in the browser of this computer. */
export default defineConfig({
  testDir: 'test',
  fullyParallel: true,
  workers: '75%', // of the processor's cores: a test waits for a good part of its time
  forbidOnly: !!process.env.CI,
  // Generous timeouts, so that tests don't fail on a busy computer.
  timeout: 300_000,
  expect: { timeout: 120_000 },
  // A test that passes only when repeated is reported as flaky.
  retries: 1,
  // Tests start in the order of this list. Those that let simulated hours pass take the longest, and at the end would run alone.
  projects: [
    { name: 'simulated hours', testMatch: SIMULATED_HOURS, workers: 2 },
    { name: 'all others', testIgnore: SIMULATED_HOURS },
  ],
  use: {
    viewport: { width: 1400, height: 900 },
    screenshot: 'only-on-failure',
    trace: 'on-first-retry',
    // In each test's new browser the offline interceptor would store all files of the program: half as much work as opening it.
    // Tests that need it allow it.
    serviceWorkers: 'block',
    launchOptions: {
      executablePath: findBrowser() ?? undefined,
      // Blocks all requests to the internet.
      args: [
        '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost, EXCLUDE *.localhost',
      ],
    },
  },
});
