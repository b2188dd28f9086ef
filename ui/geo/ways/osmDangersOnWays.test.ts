import { beforeAll, expect, test, vi } from 'vitest';
import { readLand } from '../../../common/land/readLand';
import { ask } from '../../core/net/ask';
import { knownOsmDangers } from './callWays';
import { askForDangersIn } from './osmDangersOnWays';

vi.mock('../../core/net/ask', () => ({ ask: vi.fn(), findStored: async () => null }));

beforeAll(readLand);

test('a reef in the answers for two squares is known once, and so is a smaller one that begins at the same point', async () => {
  const reef = (size: number) => ({
    tags: { natural: 'reef' },
    geometry: [
      [0, 0],
      [size, 0],
      [0, size],
      [0, 0],
    ].map(([north = 0, east = 0]) => ({ lat: 46 + north, lon: -8 + east })),
  });
  const answer = JSON.stringify({ elements: [reef(0.1), reef(0.05)] });
  vi.mocked(ask).mockImplementation(async (_service, _path, read) => ({
    phase: 'ready',
    value: await (read as (text: string) => Promise<never>)(answer),
    fetchedAt: Date.now(),
    isOld: false,
  }));
  await askForDangersIn(['46,-8', '45,-8'], new AbortController().signal);
  expect(knownOsmDangers()).toHaveLength(2);
});
