import { expect, test, vi } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { JudgedPassage } from '../../ahead/watch/checkPassageAhead';
import { judgeRoute } from './judgeRoute';

const passageNow = vi.hoisted(() => vi.fn());
vi.mock('../../ahead/watch/checkPassageAhead', () => ({ passageNow }));

const now = Date.parse('2026-12-30T15:10Z');

// She sails for ten days more, and all of it is GO.
test.each([
  { question: 'Can we leave tomorrow?', asksToLeave: true, where: 'in the Channel', lat: 49.9, lng: -2, isJudged: false },
  { question: 'Will it be rough tomorrow?', asksToLeave: false, where: 'in the Channel', lat: 49.9, lng: -2, isJudged: true },
  { question: 'Can we leave tomorrow?', asksToLeave: true, where: 'in mid-Atlantic', lat: 28, lng: -40, isJudged: true },
])('"$question", asked $where, gets the GO for sailing on: $isJudged', async ({ lat, lng, asksToLeave, isJudged }) => {
  readLand();
  const passage = { isUnderWay: true, departureMs: now, arrivalMs: now + 10 * DAY_MS, moments: [{ lat, lng }] };
  const judged = { verdict: 'GO', route: null } as unknown as JudgedPassage['judged'];
  passageNow.mockResolvedValue({ passage, judged });
  const { passages, tooLate } = await judgeRoute([now + 17 * HOUR_MS], asksToLeave);
  expect([passages.length, tooLate]).toEqual([isJudged ? 1 : 0, 'sailsAlready']);
}); // biome-ignore format: a table
