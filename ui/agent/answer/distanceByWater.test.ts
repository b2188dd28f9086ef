import { expect, test, vi } from 'vitest';
import { findWaysRoundLand } from '../../geo/ways/routeAroundLand';
import { distanceByWaterNm } from './distanceByWater';

vi.mock('../../geo/ways/routeAroundLand');

test('a failed search rejects instead of reporting that there is no way, and the next call searches again', async () => {
  const calvi = { lat: 42.57, lng: 8.76 };
  const bastia = { lat: 42.7, lng: 9.45 };
  vi.mocked(findWaysRoundLand).mockRejectedValueOnce(new Error('The land could not be loaded'));
  await expect(distanceByWaterNm(calvi, bastia)).rejects.toThrow('The land could not be loaded');
  vi.mocked(findWaysRoundLand).mockResolvedValueOnce([]);
  expect(await distanceByWaterNm(calvi, bastia)).toBeNull();
});
