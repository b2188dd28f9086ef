import { setTimeout as pause } from 'node:timers/promises';
import { test as base } from '@playwright/test';
import type { ChildProgram } from '../host/childProgram';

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

/**
 * What a program answers once it has started: `ask` gives null until then. On a busy computer that can take long, so
 * only the program's end, or the test's, ends the waiting.
 */
export async function firstAnswer<T>(program: ChildProgram, ask: () => Promise<T | null>): Promise<T> {
  let hasEnded = false;
  program.process.once('close', () => {
    hasEnded = true;
  });
  while (!hasEnded) {
    const answer = await ask().catch(() => null);
    if (answer !== null) return answer;
    await pause(100);
  }
  throw new Error(`${program.process.spawnargs.join(' ')} has ended before it answered`);
}
