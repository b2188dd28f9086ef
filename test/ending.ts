import { test as base } from '@playwright/test';

/** Clean-up functions of the current test. */
const endings: (() => Promise<unknown>)[] = [];

/** Registers a clean-up function that runs after the current test, whether it passes or fails. */
export function runAfterTest(end: () => Promise<unknown>): void {
  endings.push(end);
}

/**
 * Playwright's `test`, extended to run these clean-up functions. Use it in every test that starts a program: `startDesktop`,
 * `launchBoat`.
 */
export const test = base.extend<{ ending: undefined }>({
  ending: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the pattern to find the fixture's dependencies
    async ({}, use) => {
      await use(undefined);
      await Promise.all(endings.splice(0).map((end) => end()));
    },
    { auto: true },
  ],
});
