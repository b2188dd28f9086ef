import { expect, test } from 'vitest';
import { RAD } from '../../../../common/angles';
import { orcCatalog } from '../../../../tools/standins/services/orcCatalog';
import { boatSpeeds } from '../../router/boatSpeeds';
import { polarSpeed } from '../polar';
import { hasWholeTable } from '../storedPolar';
import { orcCatalogEntries, orcEntryToPolar, readOrcRecords } from './orcCatalog';

const { body } = orcCatalog.answer({} as never);
const records = readOrcRecords(JSON.stringify(body));

test('boats without a design, or with the same sail number, are all in the list', () => {
  // The index is the position in the file, while the list is sorted by type and name. In this
  // catalogue both orders agree.
  expect(orcCatalogEntries(records).map(({ index, name }) => [index, name])).toEqual([
    [0, 'FLYINGNIKKA'],
    [1, 'HANDSOME PETE'],
    [2, 'HELIOS'],
  ]);
});

// Best angles and VMG from the boat's certificate.
test.each([
  { tws: 6, beat: { angle: 42.2, vmg: 3.7 }, run: { angle: 143.1, vmg: 3.76 } },
  { tws: 12, beat: { angle: 37.2, vmg: 5.17 }, run: { angle: 153, vmg: 6.17 } },
  { tws: 20, beat: { angle: 37.2, vmg: 5.36 }, run: { angle: 162.8, vmg: 7.61 } },
])('in $tws kn of wind HELIOS beats and runs as her certificate says', ({ tws, beat, run }) => {
  const polar = orcEntryToPolar(records[2] as never);
  if (!polar) throw new Error('no polar');
  expect(polar).toMatchObject({
    name: 'BENETEAU FIRST 36.7',
    boatSpecs: { mainSail: 40.3, spinnaker: 108.41 },
  });
  expect(hasWholeTable(polar)).toBe(true);
  const { upwind, downwind } = boatSpeeds(polar).bestAngles(tws);
  // Beyond 90° the cosine is negative, so `Math.abs` makes the downwind VMG positive like the
  // certificate's.
  const madeGood = (angle: number) => Math.abs(polarSpeed(polar, angle, tws) * Math.cos(angle * RAD));
  expect(Math.abs(upwind - beat.angle)).toBeLessThan(2);
  // One digit of precision means that the ratio must be within 0.05 of 1.
  expect(madeGood(upwind) / beat.vmg).toBeCloseTo(1, 1);
  // The tolerance is wider than upwind: the rows added downwind are 10° apart, those added upwind
  // 4°.
  expect(Math.abs(downwind - run.angle)).toBeLessThan(8);
  expect(madeGood(downwind) / run.vmg).toBeCloseTo(1, 1);
});

test('without best angles in the record, the speed at 180° is 0.85 times the speed at the widest recorded angle', () => {
  // Catalogue files are either JSON or, as here, Python literals.
  const file = `[{'name': 'True North', 'boat': {'type': None, 'builder': "Yard \\'66"}, 'rating': True,
    'vpp': {'angles': [52, 60, 90], 'speeds': [6, 10], 52: [4, 5], 60: [4.4, 5.5], 90: [5.0, 6.0]}}, {'name': 'Raft'}]`;
  const [north, raft] = readOrcRecords(file);
  // A record without `boat` is unusable, but its null keeps the indexes of the other records
  // unchanged.
  expect(raft).toBeNull();
  // Without `beat_vmg` no close-hauled rows are added, and without `run_vmg` only 180° is. The row
  // at 90° gives 0.85 × 5 = 4.25 and 0.85 × 6 = 5.1.
  expect(orcEntryToPolar(north as never)).toEqual({
    name: "Yard '66",
    tws: [6, 10],
    twa: [0, 52, 60, 90, 180],
    speeds: [[0, 0], [4, 5], [4.4, 5.5], [5, 6], [4.25, 5.1]], // biome-ignore format: a table
  });
});

test('a record with an impossible best angle, at which the speed would be infinite, gives no polar', () => {
  // The best angle of 90° is below the first row, so it joins the curve. In floating point its
  // cosine is about 6e-17, which turns a VMG of 5 into some 8e16 kn.
  const vpp = { angles: [100, 120], speeds: [10], 100: [6], 120: [7], beat_angle: [90], beat_vmg: [5] };
  const [record] = readOrcRecords(JSON.stringify([{ name: 'Odd', boat: { type: 'A', builder: 'B' }, vpp }]));
  expect(orcEntryToPolar(record as never)).toBeNull();
});

// In order: a call, a missing item, an open string, text after the end, a bare word as a key, and
// an open list. `JSON.parse` fails on each, so the Python parser must reject them too.
test.each(['[open("x")]', '[1,, 2]', "['a", '[1] 2', '{a: 1}', '['])(
  'a catalogue file with the text %s is rejected',
  (file) => {
    expect(() => readOrcRecords(file)).toThrow();
  },
);
