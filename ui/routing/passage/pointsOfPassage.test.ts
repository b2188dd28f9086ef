import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import { nameOfBoatPlace } from './pointsOfPassage';

const yeu = { lat: 46.74, lng: -2.35, name: 'Yeu' };
const route = [{ lat: 47.31, lng: -2.85 }, yeu, { lat: 46.2, lng: -1.6 }];

test.each([
  { boat: 'lies at a waypoint', at: yeu, name: 'Yeu' },
  { boat: 'lies in another known harbour', at: { lat: 46.505, lng: -1.79 }, name: /^Port Olona/ },
  { boat: 'lies in a bay', at: { lat: 46.9, lng: -2.155 }, name: 'Boat' },
  { boat: 'sails past a harbour', at: { lat: 46.505, lng: -1.79 }, isUnderWay: true, name: 'Boat' },
])('the passage of a boat that $boat begins at $name', ({ at, isUnderWay = false, name }) => {
  const moments = [at] as unknown as Parameters<typeof nameOfBoatPlace>[0]['moments'];
  expect(nameOfBoatPlace({ firstLeg: 1, isUnderWay, moments }, route, textsIn('en'))).toMatch(name);
});
