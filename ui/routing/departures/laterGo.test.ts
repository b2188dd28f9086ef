import { expect, test } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { forecastsAlong } from '../../weather/at/forecastForTests';
import { biscayPassage, RUN } from '../passage/biscayForTests';
import { judgingForTests } from '../passage/judgingForTests';
import { findLaterGo } from './laterGo';

const LAND = { lat: 47.5, lng: -7 };

test.each([
  { galeHours: 60, go: 60 },
  { galeHours: 999, go: null },
])(
  'after a gale of $galeHours hours the first GO is found, in steps of six hours',
  async ({ galeHours, go }) => {
    const way = [48, 47].map((lat) => ({ lat, lng: -7 }));
    const points = forecastsAlong(way, RUN, (hour) => (hour < galeHours ? { windKn: 45, wavesM: 5 } : {}));
    const onHand = { file: null, areas: [], points };
    const passageInput = biscayPassage(null, { legs: [way], departureMs: RUN, onHand });
    const closed = {
      affected: [{ legIndex: 0, from: LAND, to: LAND, stretches: [] }],
      isChecking: false,
    };
    const judging = { ...judgingForTests(RUN), closed }; // it is there at every departure
    const goMs = await findLaterGo(passageInput, judging, RUN + 42 * HOUR_MS);
    expect(goMs && (goMs - RUN) / HOUR_MS).toBe(go);
  },
);
