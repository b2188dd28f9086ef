/*
 * Runs the encounter check on two boats that sail north side by side, 0.3 NM apart, with each look
 * building on the result of the last.
 */
import { expect, test } from 'vitest';
import { type Encounter, encountersOf } from './encounters';
import { isDanger } from './ringing';

test('a yacht that sails beside the boat is always reported as a danger, without advice, in spite of receiver errors', () => {
  const results = new Set<string>();
  let encounters: Encounter[] = [];
  for (let look = 0; look < 60; look++) {
    // Sines give errors between -1 and 1 that are the same in every run. Courses stray up to 2° to
    // each side of north, so they cross 0° and 360°.
    const error1 = Math.sin(7 * look);
    const error2 = Math.sin(11 * look);
    const boat = { lat: 0, lng: 0, cog: 2 * error1, sog: 6 + 0.1 * error2 };
    const yacht = {
      mmsi: 1,
      name: '',
      heading: null,
      vesselType: 36, // AIS code of a sailing vessel
      state: null,
      timestamp: 2000 * look,
      lat: 0.00005 * error1,
      lng: 0.3 / 60,
      cog: 360 - 2 * error2,
      sog: 6 - 0.1 * error1,
    };
    encounters = encountersOf(boat, [yacht], 2000 * look, encounters);
    results.add(encounters.map((encounter) => `${isDanger(encounter)} ${encounter.ownAction}`).join());
  }
  expect([...results]).toEqual(['true null']); // always a danger, never an advised action
});
