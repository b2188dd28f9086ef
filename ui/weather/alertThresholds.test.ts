import { afterEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';

afterEach(() => vi.unstubAllGlobals());

test('limits are stored within their range, and a stored limit that is not a number is replaced by the default', async () => {
  const storage = stubStorage();
  storage.set('brivanta-alert-thresholds', JSON.stringify({ windSpeedWarn: '25', waveHeightWarn: 2 }));
  const { useAlertThresholds } = await import('./alertThresholds');
  expect(useAlertThresholds.getState().thresholds).toMatchObject({ windSpeedWarn: 20, waveHeightWarn: 2 });
  useAlertThresholds.getState().setThreshold('pressureLow', 900);
  expect(JSON.parse(storage.get('brivanta-alert-thresholds') ?? '')).toMatchObject({ pressureLow: 960 });
});
