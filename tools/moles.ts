/**
 * Builds data/moles.json, the moles of data/moles.txt that the coastline lacks. Each is drawn on to the shore that it begins at, so that no
 * way slips past its end. Run it after tools/land.ts:
 *
 *   node tools/run.mjs tools/moles.ts
 */

import { readFileSync, writeFileSync } from 'node:fs';
import { clearanceNm } from '../common/land/clearance';
import { isLand, landMask, nearestCoast } from '../common/land/landTest';
import { parsedLine } from '../common/land/parsedLine';
import { readLand } from '../common/land/readLand';
import { haversineNm, type LatLng, placeOnLeg } from '../common/sphere';

const SOURCE = 'data/moles.txt';
const RESULT = 'data/moles.json';

/** What sticks out less than this doesn't count: no way leads as close to the coastline. */
const STICKS_OUT_NM = 0.01;
/** The simplified shore can lie so far from where a mole begins. */
const ROOT_NM = 0.15;
/** Two moles this close are one. */
const JOINED_NM = 0.02;

/** Miles from a place to the shore, at most `ROOT_NM`. */
const milesOff = ({ lat, lng }: LatLng) =>
  isLand(lat, lng) ? 0 : clearanceNm(landMask(), lat, lng, lat, lng, ROOT_NM);

/** The corners of a mole and places between them, close enough to touch all that it touches. */
const placesOn = (mole: readonly LatLng[]): LatLng[] =>
  mole.flatMap((to, i) => {
    const from = mole[i - 1] ?? to;
    const steps = Math.max(1, Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng) / JOINED_NM));
    return Array.from({ length: steps }, (_, step) => placeOnLeg(from, to, (step + 1) / steps));
  });

readLand();
const moles = readFileSync(SOURCE, 'utf8').trim().split('\n').map(parsedLine);
const places = moles.map(placesOn);

/** Whether an end lies at another mole. */
const isJoined = (end: LatLng, mole: number) =>
  places.some(
    (others, i) =>
      i !== mole &&
      others.some(
        ({ lat, lng }) =>
          Math.abs(lat - end.lat) < JOINED_NM / 60 && haversineNm(lat, lng, end.lat, end.lng) < JOINED_NM,
      ),
  );

/** The shore where a mole begins that doesn't reach it. */
function rootOf(end: LatLng): LatLng[] {
  const coast = nearestCoast(end.lat, end.lng, milesOff(end) + 0.03, 10, 0.01);
  return coast ? [{ lat: coast.coastLat, lng: coast.coastLng }] : [];
}

function drawnToShore(mole: readonly LatLng[], index: number): readonly LatLng[] {
  const [first, last] = [mole[0], mole.at(-1)] as [LatLng, LatLng];
  const [offFirst, offLast] = [milesOff(first), milesOff(last)];
  const isDetached = Math.min(offFirst, offLast) >= ROOT_NM;
  if (isDetached || places[index]?.some(({ lat, lng }) => isLand(lat, lng))) return mole;
  if (isJoined(first, index) || isJoined(last, index)) return mole;
  return offFirst < offLast ? [...rootOf(first), ...mole] : [...mole, ...rootOf(last)];
}

const lacking = moles.flatMap((mole, i) =>
  places[i]?.some((place) => milesOff(place) > STICKS_OUT_NM) ? [drawnToShore(mole, i)] : [],
);
const rows = lacking.map((mole) =>
  JSON.stringify(mole.map(({ lat, lng }) => `${lat.toFixed(4)} ${lng.toFixed(4)}`).join(', ')),
);
writeFileSync(RESULT, `[\n${rows.join(',\n')}\n]\n`);
console.log(`${lacking.length} of ${moles.length} moles stick out of the coastline`);
