import { expect, test } from 'vitest';
import type { IsochroneResult } from '../isochroneResult';
import { passageWaypoints } from './passageWaypoints';

const BREST = { lat: 48, lng: -5 };
const MIDWAY = { lat: 45, lng: -12 };
const SHORT = { lat: 40, lng: -26 };
const HORTA = { lat: 38.5, lng: -28.6 };

test.each([
  { passage: 'that arrives', isPartialRoute: false, last: HORTA, named: ['From', 'WPT 1', 'Arrival'] },
  { passage: 'that ends short', isPartialRoute: true, last: SHORT, named: ['From', 'WPT 1', 'Ends here', 'Arrival'] }, // biome-ignore format: a row of the table
])('a passage $passage is imported as $named, to its real destination', ({ isPartialRoute, last, named }) => {
  const result = {
    optimizedRoute: { points: [BREST, MIDWAY, last] },
    isPartialRoute,
    stops: [BREST, HORTA],
  } as unknown as IsochroneResult;
  const stops = passageWaypoints(result, { departure: 'From', arrival: 'Arrival', end: 'Ends here' }, 1);
  expect(stops.map(({ name }) => name)).toEqual(named);
  expect(stops.at(-1)).toMatchObject(HORTA);
});
