import { test as base } from '@playwright/test';

const endings: (() => Promise<unknown>)[] = [];

/** For whatever a test starts: it is ended with the test, however that goes. */
export function endsWithTest(end: () => Promise<unknown>): void {
  endings.push(end);
}

/** For tests that start programs: what they start ends with them. */
export const test = base.extend<{ ending: undefined }>({
  ending: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads there what a fixture needs
    async ({}, use) => {
      await use(undefined);
      await Promise.all(endings.splice(0).map((end) => end()));
    },
    { auto: true },
  ],
});
