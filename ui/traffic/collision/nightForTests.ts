import { degToRad, normalizeAngle360 } from '../../../common/angles';
import { randomNumbers } from '../../../common/randomForTests';
import { METRES_PER_NM } from '../../../common/sphere';
import type { AisIdentity } from '../ais/useAisVessels';

/** Miles east and north of the place where the night begins. */
interface Place {
  east: number;
  north: number;
}

interface Ship extends Partial<AisIdentity> {
  name: string;
  /** Where it is, and its course and speed, some hours after the night began. */
  at(hours: number): Place & { cog: number; sog: number };
  /** Hours between which it is heard. */
  heard: readonly [from: number, to: number];
  reportsEveryS: number;
  /** It holds its course and speed. */
  isSteady: boolean;
}

export const NIGHT_HOURS = 13;
/** The boat sails north. */
const OWN_KN = 6;
const boatAt = (hours: number): Place => ({ east: 0, north: OWN_KN * hours });

const along = (from: Place, cog: number, miles: number): Place => ({
  east: from.east + miles * Math.sin(degToRad(cog)),
  north: from.north + miles * Math.cos(degToRad(cog)),
});

const AIS_RANGE_NM = 10;

/** A ship that holds its course, and passes at this distance on one side of the boat or, if it is negative, on the other. */
function passing(name: string, hours: number, cpaNm: number, cog: number, sog: number): Ship {
  const relative = along({ east: 0, north: -OWN_KN }, cog, sog);
  const relativeKn = Math.hypot(relative.east, relative.north);
  const boat = boatAt(hours);
  const closest = {
    east: boat.east + (cpaNm * relative.north) / relativeKn,
    north: boat.north - (cpaNm * relative.east) / relativeKn,
  };
  const heardFor = AIS_RANGE_NM / relativeKn;
  return {
    name,
    vesselType: 80,
    at: (now) => ({ ...along(closest, cog, sog * (now - hours)), cog, sog }),
    heard: [hours - heardFor, hours + heardFor],
    reportsEveryS: 10,
    isSteady: true,
  };
}

const FISHING_KN = 3;

/** Nine boats that fish round the boat's way for three hours, and turn every few minutes. */
const fishingFleet = (from: number, random: () => number): Ship[] =>
  Array.from({ length: 9 }, (_, i) => {
    const start = { east: 3 * random() - 1.5, north: boatAt(from).north + 1 + 1.6 * i };
    let last = { since: from, cog: 360 * random(), place: start };
    const legs = [last];
    while (last.since < from + 3) {
      const hours = (4 + 8 * random()) / 60;
      const turn = (random() < 0.5 ? -1 : 1) * (40 + 140 * random());
      last = {
        since: last.since + hours,
        cog: normalizeAngle360(last.cog + turn),
        place: along(last.place, last.cog, FISHING_KN * hours),
      };
      legs.push(last);
    }
    return {
      name: `FISHER ${i + 1}`,
      vesselType: 30,
      at(hours) {
        const { since, cog, place } = legs.findLast((leg) => leg.since <= hours) ?? last;
        return { ...along(place, cog, FISHING_KN * (hours - since)), cog, sog: FISHING_KN };
      },
      heard: [from, from + 3],
      reportsEveryS: 30,
      isSteady: false,
    };
  });

/** A yacht that sails along for three hours, 0.3 miles abeam. */
const friend = (from: number): Ship => ({
  name: 'FRIEND',
  vesselType: 36,
  at: (hours) => ({
    east: 0.3 + 0.02 * Math.sin(9 * hours),
    north: boatAt(hours).north + 0.05 * Math.sin(7 * hours),
    cog: 0,
    sog: OWN_KN,
  }),
  heard: [from, from + 3],
  reportsEveryS: 30,
  isSteady: true,
});

/** Two shipping lanes along the boat's way for 4½ hours: seven ships of 23 pass within half a mile, and two just outside. */
function lanes(from: number, random: () => number): Ship[] {
  const nearNm = [0.05, -0.12, 0.2, 0.28, -0.35, 0.42, -0.48, 0.55, -0.59];
  return Array.from({ length: 23 }, (_, i) => {
    const side = random() < 0.5 ? -1 : 1;
    const cpaNm = nearNm[(i * 5) % 23] ?? side * (0.8 + 2.5 * random());
    const cog = normalizeAngle360((random() < 0.5 ? 180 : 0) + 20 * random() - 10);
    return passing(`LANE ${i + 1}`, from + (4.5 * (i + random())) / 23, cpaNm, cog, 11 + 8 * random());
  });
}

/** A tanker at anchor on the boat's way. Its stern swings. */
const anchored = (hours: number): Ship => ({
  name: 'ANCHORED',
  vesselType: 80,
  state: 'anchored',
  at: (now) => ({
    east: 0.03 + 0.04 * Math.sin(12 * now),
    north: boatAt(hours).north,
    cog: (900 * now) % 360,
    sog: 0.2,
  }),
  heard: [hours - 2, hours + 2],
  reportsEveryS: 180,
  isSteady: true,
});

/**
 * A busy night at sea: a tanker on collision course, a fishing fleet, a friend who sails along, two shipping lanes and a tanker at
 * anchor. Boat and ships yaw, and their receivers are some metres off.
 */
export function busyNight(seed = 1) {
  const random = randomNumbers(seed);
  const ships = [
    passing('TANKER', 1, 0.05, 270, 12),
    ...fishingFleet(1.5, random),
    friend(4.5),
    ...lanes(7.7, random),
    anchored(12.7),
  ];
  const measured = ({ east, north }: Place) => {
    const errorNm = () => (6 * (random() - 0.5)) / METRES_PER_NM;
    const lat = 45 + (north + errorNm()) / 60;
    return { lat, lng: -20 + (east + errorNm()) / 60 / Math.cos(degToRad(lat)) };
  };
  return {
    /** What the boat's instruments report, and the AIS reports of these two seconds. */
    at(seconds: number) {
      const hours = seconds / 3600;
      const boat = {
        ...measured(boatAt(hours)),
        course: normalizeAngle360(5 * Math.sin(seconds / 5) + 2 * Math.sin(seconds / 100)),
        speed: OWN_KN + 0.4 * Math.sin(seconds / 13),
      };
      const reports = ships.flatMap(({ at, heard, reportsEveryS, ...identity }, i) => {
        const isDue = (seconds + 2 * i) % reportsEveryS < 2;
        if (!isDue || hours < heard[0] || hours > heard[1]) return [];
        const { cog, sog, ...place } = at(hours);
        const movement = {
          ...measured(place),
          cog: normalizeAngle360(cog + 3 * Math.sin(seconds / 9 + i)),
          sog: sog + 0.2 * (random() - 0.5),
          heading: null,
        };
        return [{ mmsi: 211_000_001 + i, identity, movement }];
      });
      return { boat, reports };
    },
    /** How near each ship comes, and when. */
    encounters: ships.map(({ name, isSteady, at, heard: [from, to] }) => {
      let closest = { closestNm: Number.POSITIVE_INFINITY, closestAtS: 0 };
      for (let seconds = 3600 * from; seconds <= 3600 * to; seconds += 5) {
        const ship = at(seconds / 3600);
        const boat = boatAt(seconds / 3600);
        const closestNm = Math.hypot(ship.east - boat.east, ship.north - boat.north);
        if (closestNm < closest.closestNm) closest = { closestNm, closestAtS: seconds };
      }
      return { name, isSteady, ...closest };
    }),
  };
}
