import { expect, test } from 'vitest';
import { isDanger } from './collisionAlarm';
import { type Encounter, encountersOf } from './encounters';

test('a yacht that keeps company stays one danger without advice, however its receiver and the boat’s err', () => {
  const said = new Set<string>();
  let known: Encounter[] = [];
  for (let look = 0; look < 60; look++) {
    const [err, other] = [Math.sin(7 * look), Math.sin(11 * look)];
    const boat = { lat: 0, lng: 0, cog: 2 * err, sog: 6 + 0.1 * other };
    const yacht = {
      mmsi: 1,
      name: '',
      heading: null,
      vesselType: 36,
      state: null,
      timestamp: 2000 * look,
      lat: 0.00005 * err,
      lng: 0.3 / 60,
      cog: 360 - 2 * other,
      sog: 6 - 0.1 * err,
    };
    known = encountersOf(boat, [yacht], 2000 * look, known);
    said.add(known.map((one) => `${isDanger(one)} ${one.ownAction}`).join());
  }
  expect([...said]).toEqual(['true null']);
});
