/*
 * Checks with fake timers that a danger told at the second try, after `RETRY_MS`, makes a running
 * search begin anew.
 */
import { expect, test, vi } from 'vitest';
import { tellBreakwater } from './lateDangerForTests';
import * as osmDangersOnWays from './osmDangersOnWays';
import { beginsAnewAtDanger } from './searchAgain';

test.each(['askForDangersOn', 'askForIsletsOn'] as const)(
  'a search begins anew when %s tells a danger on its way, also if the map answers only at the second try',
  async (question) => {
    vi.useFakeTimers();
    vi.spyOn(osmDangersOnWays, 'askForDangersOn').mockResolvedValue(true);
    vi.spyOn(osmDangersOnWays, 'askForIsletsOn').mockResolvedValue(true);
    // The first call takes this single false answer; later calls use the implementation below,
    // which tells the danger.
    const ask = vi.spyOn(osmDangersOnWays, question).mockResolvedValueOnce(false);
    ask.mockImplementation(async () => {
      tellBreakwater({ lat: 46, lng: -9 }, { lat: 46.1, lng: -9 });
      return true;
    });
    const search = new AbortController();
    const beginAnew = vi.fn(() => search.abort());
    const beside = [46.2, 46.3].map((lat) => ({ lat, lng: -9 }));
    // Crosses the breakwater at 46.05, halfway along it, while `beside` stays north of its end at
    // 46.1.
    const over = [-9.1, -8.9].map((lng) => ({ lat: 46.05, lng }));
    expect(beginsAnewAtDanger(search.signal, beginAnew)([beside, over])).toBe(false);
    // One millisecond before the retry nothing may have happened yet.
    await vi.advanceTimersByTimeAsync(osmDangersOnWays.RETRY_MS - 1);
    expect(beginAnew).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(beginAnew).toHaveBeenCalledOnce();
  },
);
