import { shareRequests } from './shareRequests';

/**
 * Answers that hold for a while and for some distance around: positions that agree to two decimals, about
 * a kilometre, share one request and one answer. A failure, null, is not kept.
 */
export function keptByPosition<T>(keptMs: number, ask: (lat: number, lng: number) => Promise<T | null>) {
  const kept = new Map<string, { answer: T; fetchedAt: number }>();
  const share = shareRequests<T | null>();
  return async (lat: number, lng: number): Promise<T | null> => {
    const key = `${lat.toFixed(2)},${lng.toFixed(2)}`;
    const known = kept.get(key);
    if (known && Date.now() - known.fetchedAt < keptMs) return known.answer;
    return share(key, async () => {
      const answer = await ask(lat, lng);
      if (answer !== null) kept.set(key, { answer, fetchedAt: Date.now() });
      return answer;
    });
  };
}
