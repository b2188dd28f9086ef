/*
 * Checks which differences `changesSince` reports between the inputs stored with a run and the
 * current ones. Both tables start from `inputsOfRun`: the first leaves the searched area unset, so
 * a new outline counts wherever it lies, and the second sets one and varies only the place of a
 * new zone.
 */
import { expect, test } from 'vitest';
import type { RoutingBarrier } from './barriers/barriers';
import { BUILTIN_POLARS } from './polar/builtinPolars';
import type { Polar } from './polar/polar';
import { changesSince, runInputs, withSearchedArea } from './runInputs';

const [cruiser, other] = BUILTIN_POLARS as [Polar, Polar];
const zone = (lat: number): RoutingBarrier => ({ enabled: true, points: [{ lat, lng: 0 }] });
const limits = { maxWindKts: 30, maxWaveM: 4, maxGustKts: 45 };
const inputsOfRun = runInputs(cruiser, [zone(1), zone(2)], limits);

// `toEqual` also rules out extra changes: the boat and wind rows drop zones too, yet list only
// their own change.
test.each([
  ['nothing new', [], runInputs(cruiser, [zone(1), zone(2)], limits)],
  ['a zone deleted and more wind allowed', [], runInputs(cruiser, [zone(2)], { ...limits, maxWindKts: 35 })],
  ['a new zone', ['zonesAdded'], runInputs(cruiser, [zone(1), zone(3)], limits)],
  ['another boat', ['boatChanged'], runInputs(other, [zone(1)], limits)],
  ['less wind allowed', ['limitsLowered'], runInputs(cruiser, [], { ...limits, maxWindKts: 20 })],
])('with %s since a run, the reported changes are %j', (_, changes, currentInputs) => {
  expect(changesSince(inputsOfRun, currentInputs)).toEqual(changes);
});

test.each([
  ['crosses the sea that was searched', ['zonesAdded'], [10, 12], [-176, -172]],
  ['lies far to the south', [], [-4, 4], [-176, -172]],
  ['lies far to the east', [], [10, 12], [-160, -150]],
])('for a new zone that %s, the reported changes are %j', (_, changes, lats, lngs) => {
  // The run has searched from 8 to 14° N, and from 175° E across 180° to 174° W.
  const run = withSearchedArea(withSearchedArea(inputsOfRun, [{ lat: 8, lng: 175 }]), [
    { lat: 14, lng: -174 },
  ]);
  // The corners come row by row, not around the outline, which is enough because `liesIn` compares
  // bounding boxes.
  const points = lats.flatMap((lat) => lngs.map((lng) => ({ lat, lng })));
  expect(changesSince(run, runInputs(cruiser, [{ enabled: true, points }], limits))).toEqual(changes);
});
