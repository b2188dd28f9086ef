import { expect, test } from 'vitest';
import { missingForJudgement } from './missingForJudgement';

const allKnown = {
  wind: 'ready',
  current: 'ready',
  races: 0,
  hasWindless: false,
  hasUnknown: false,
} as const;
test.each([
  { why: 'all is known', ...allKnown, lack: null },
  { why: 'the wind is unknown', ...allKnown, wind: 'nothing' as const, lack: 'noWind' },
  { why: 'the current is unknown', ...allKnown, current: 'nothing' as const, lack: 'noCurrent' },
  {
    why: 'the current is known only in tidal races',
    ...allKnown,
    current: 'nothing' as const,
    races: 2,
    lack: 'racesOnly',
  },
  {
    why: 'the current is still loading',
    ...allKnown,
    current: 'loading' as const,
    hasWindless: true,
    lack: null,
  },
  { why: 'some places have no wind', ...allKnown, hasWindless: true, lack: 'partly' },
  { why: 'the stream of a tidal race is unknown', ...allKnown, hasUnknown: true, lack: 'noRaces' },
])('reported as missing when $why: $lack', ({ why: _, lack, ...inputs }) => {
  expect(missingForJudgement(inputs)).toBe(lack);
});
