import { expect, test } from 'vitest';
import { HOUR_MS } from '../../common/utcTime';
import { textsIn } from '../core/i18n/texts';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import type { IsochroneDepartureWindow, IsochroneResult } from './isochroneResult';
import { leaveThen } from './panel/takeOverPassage';
import { drawPlannedDepartures } from './session';
import { useIsochroneRouting } from './useIsochroneRouting';

test('the chart draws the way of the departure that the sailor chooses on a route with a stop, or none', () => {
  const now = Date.now();
  const stops = [48, 46, 44].map((lat) => ({ lat, lng: -6 }));
  const departure = (hours: number, isKnown = true) => {
    const time = now + hours * HOUR_MS;
    const points = isKnown ? stops.map((stop, i) => ({ ...stop, time: time + 20 * i * HOUR_MS })) : [];
    return { departureTime: new Date(time), route: { points } } as unknown as IsochroneDepartureWindow;
  };
  const [own, later, unknown] = [departure(1), departure(7), departure(13, false)];
  const result = {
    config: own,
    optimizedRoute: own.route,
    departureWindows: [own, later, unknown],
    computedAt: now,
    stops,
  } as unknown as IsochroneResult;
  useUserRoutes.getState().importRoute(
    'Biscay',
    stops.map((stop, i) => ({ ...stop, id: `${i}`, name: '' })),
  );
  useIsochroneRouting.setState({ result, lastResult: result });
  const unsubscribe = drawPlannedDepartures();
  for (const [window, way] of [
    [later, later.route],
    [unknown, undefined],
    [own, own.route],
  ] as const) {
    leaveThen(window, result, textsIn('en'));
    expect(useIsochroneRouting.getState().lastResult?.optimizedRoute).toBe(way);
  }
  unsubscribe();
});
