import { expect, test, vi } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { isUnsureOn } from '../departures/departureConfidence';
import type { IsochroneResult } from '../isochroneResult';
import type { Polar } from '../polar/polar';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { useEnsembleRouting } from './useEnsembleRouting';

vi.mock('./sailThroughMembers', () => ({ sailThroughMembers: async () => null }));

test('if the boat arrives in no member of the ensemble, the forecast is unsure', async () => {
  const stops = [
    { lat: 48, lng: -5 },
    { lat: 43, lng: -8 },
  ];
  const result = {
    computedAt: 1,
    config: { departureTime: new Date(Date.now() + 24 * HOUR_MS) },
    stops,
    selectedParetoIndex: 2,
    windowsParetoIndex: 2,
  } as unknown as IsochroneResult;
  useIsochroneRouting.setState({ result });
  const isUnsure = () => isUnsureOn(stops, null, useIsochroneRouting.getState().result, null);
  expect(isUnsure()).toBe(false);
  await useEnsembleRouting.getState().computeEnsemble(stops, {} as Polar, null);
  expect(useEnsembleRouting.getState()).toMatchObject({ status: 'error' });
  expect(isUnsure()).toBe(true);
});
