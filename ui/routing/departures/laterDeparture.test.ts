import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { forecastsAlong } from '../../weather/at/forecastForTests';
import { biscayPassage, RUN } from '../passage/biscayForTests';
import { judgingForTests } from '../passage/judgingForTests';
import { findLaterDeparture } from './laterDeparture';

const LAND = { lat: 47.5, lng: -7 };

test.each([
  { galeHours: 60, after: {}, laterHours: 60 },
  { galeHours: 60, after: { gustKn: null }, laterHours: 60 }, // a CAUTION only because something is unknown can be advised, too
  { galeHours: 999, after: {}, laterHours: null },
])(
  'after a gale of $galeHours hours the first departure that can be advised is found, in steps of six hours',
  async ({ galeHours, after, laterHours }) => {
    const way = [48, 47].map((lat) => ({ lat, lng: -7 }));
    const points = forecastsAlong(way, RUN, (hour) => (hour < galeHours ? { windKn: 45, wavesM: 5 } : after));
    const onHand = { file: null, areas: [], points };
    const passageInput = biscayPassage(null, { legs: [way], departureMs: RUN, onHand });
    const closed = {
      affected: [{ legIndex: 0, from: LAND, to: LAND, stretches: [] }],
      isChecking: false,
    };
    const judging = { ...judgingForTests(RUN), closed }; // it is there at every departure
    const laterMs = await findLaterDeparture(passageInput, judging, RUN + 42 * HOUR_MS);
    expect(laterMs && (laterMs - RUN) / HOUR_MS).toBe(laterHours);
  },
);
