/*
 * Tests which harbours are offered along a way and how far from it they lie, with real places and
 * the real coastline. Harbours of OpenStreetMap are written as raw elements, pass the program's
 * own schema and are joined with the built-in ones by knownHarbours, so that this path is tested
 * too. Most tests then call harboursNearWay, while squaresOfWay and wayToHarbour are also tested
 * directly. Distances are checked against bounds, which leaves room for small changes in the
 * route.
 */
import * as v from 'valibot';
import { beforeAll, expect, test } from 'vitest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { tellBreakwaterDuringSearch } from '../../geo/ways/lateDangerForTests';
import { routeAroundLand } from '../../geo/ways/routeAroundLand';
import { OsmHarbours } from '../osm/osmHarbour';
import { harboursNearWay } from './harboursNearWay';
import { knownHarbours } from './knownHarbours';
import { squaresOfWay } from './squaresOfWay';
import { wayToHarbour } from './wayToHarbour';

const BREST = { lat: 48.36, lng: -4.52 };
const LORIENT = { lat: 47.69, lng: -3.37 };

// The tests search for ways by water, which needs the land in memory. Vitest waits for the promise
// that the function returns.
beforeAll(ensureLandLoaded);

/**
 * The form before parsing: the position is under `center` and its longitude is called `lon`, not
 * `lng` as elsewhere in these tests.
 */
const marina = (id: number, lat: number, lon: number, name: string) => ({
  type: 'way',
  id,
  center: { lat, lon },
  tags: { leisure: 'marina', name },
});
/**
 * Two that should be found near the way, one on the north coast that should not, and Moulin Blanc,
 * which the built-in harbours have as well.
 */
const inBrittany = [
  marina(1, 48.2796, -4.5905, 'Port Vauban'),
  marina(2, 48.3925, -4.4337, 'Marina du Moulin Blanc'),
  marina(3, 48.5844, -3.8306, 'Port de Morlaix'),
  marina(4, 47.7975, -4.2815, 'Le Guilvinec'),
];
/** The built-in harbours with those of OpenStreetMap. */
const harboursWith = (elements: readonly object[]) =>
  knownHarbours(new Map([['', v.parse(OsmHarbours, { elements })]]));

test('near the way from Brest to Lorient are Camaret and Le Guilvinec, but no harbour on the north coast of Brittany', async () => {
  const { legs } = await routeAroundLand([BREST, LORIENT]);
  // A leg without a route becomes an empty way, so the list keeps one entry for each leg.
  const ways = legs.map((leg) => leg?.points ?? []);
  const harbours = await harboursNearWay(ways, harboursWith(inBrittany));
  const names = harbours.map(({ name }) => name);
  expect(names).toEqual(expect.arrayContaining(['Camaret', 'Port Vauban', 'Le Guilvinec']));
  expect(names).not.toContain('Port de Morlaix');
  // Roscoff isn't among the elements above, so this checks the built-in harbours, as Port de
  // Morlaix checks those of OpenStreetMap.
  expect(names).not.toContain('Roscoff');
  // A harbour of SeaSeek, the built-in pilot guide, that OpenStreetMap has too is listed once, at its OpenStreetMap position.
  const moulinBlanc = harbours.filter(({ name }) => name.includes('Moulin Blanc'));
  // An array here must also match in length, so a second Moulin Blanc would fail. The name is the
  // built-in one, the latitude that of the OpenStreetMap element.
  expect(moulinBlanc).toMatchObject([{ name: 'Moulin Blanc, Brest', lat: 48.3925, isApproximate: false }]);
});

test('the distance to a harbour behind a headland is measured round it', async () => {
  const wayOffshore = [
    { lat: 48.3, lng: -4.75 },
    { lat: 47.95, lng: -5.1 },
  ];
  const [camaret] = await harboursNearWay(
    [wayOffshore],
    harboursWith([]).filter(({ name }) => name === 'Camaret'),
  );
  // The lower bound rules out the straight line over land, the upper one too long a detour. If
  // Camaret isn't found, offNm is undefined and the comparison fails.
  expect(camaret?.offNm).toBeGreaterThan(7); // 6.5 over land
  expect(camaret?.offNm).toBeLessThan(9);
});

test('only squares with a coast near the way are queried', async () => {
  expect(
    await squaresOfWay([
      { lat: 35, lng: -45 },
      { lat: 30, lng: -50 },
    ]),
  ).toEqual([]);
  const biscay = await squaresOfWay([BREST, { lat: 45.5, lng: -7.5 }]);
  // A square is named by its latitude and longitude rounded down: 48.36 and -4.52 give 48 and -5.
  // Likewise -16.8 and -179.9 below give -17 and -180.
  expect(biscay).toContain('48,-5'); // the square of one degree with Brest
  // The straight line to the end of this way crosses three parallels and three meridians of whole
  // degrees and so touches seven squares. Fewer than seven means that some were left out.
  expect(biscay.length).toBeLessThan(7); // the rest of the way leads over the open sea
  // 179° E and 179° W lie side by side.
  expect(
    await squaresOfWay([
      { lat: -16.8, lng: 179.9 },
      { lat: -16.8, lng: -179.9 },
    ]),
  ).toContain('-17,-180');
});

test('no harbour on the IJsselmeer is offered on the Waddenzee, from which only locks lead there', async () => {
  // The way begins and ends at the same point, which asks for the harbours around that point.
  const namesAt = async (lat: number, lng: number) => {
    const place = { lat, lng };
    const harbours = await harboursNearWay([[place, place]], harboursWith([]));
    return harbours.map(({ name }) => name);
  };
  // Shows that Makkum and Stavoren are known and can be offered, so their absence below isn't due
  // to a gap in the data.
  expect(await namesAt(52.8, 5.3)).toEqual(expect.arrayContaining(['Stavoren', 'Enkhuizen', 'Makkum']));
  const onWaddenzee = await namesAt(53.09, 5.35);
  expect(onWaddenzee).toContain('Harlingen');
  for (const name of ['Makkum', 'Stavoren', 'Hindeloopen']) expect(onWaddenzee).not.toContain(name);
});

test('a marina on an inland canal isn’t offered from the sea', async () => {
  const offEgmond = { lat: 52.62, lng: 4.48 };
  // About 10 miles east of the point at sea in a straight line.
  const alkmaar = marina(7, 52.637, 4.748, 'Alkmaar');
  const harbours = await harboursNearWay([[offEgmond, offEgmond]], harboursWith([alkmaar]));
  const names = harbours.map(({ name }) => name);
  // Without a harbour that must be found, an empty list would pass the test.
  expect(names).toContain('Seaport Marina, IJmuiden');
  expect(names).not.toContain('Alkmaar');
});

test('a harbour breaks in an onshore sea if it is marked, or if OpenStreetMap has it within 3 miles of a marked one', () => {
  const atNewport = [
    marina(5, 44.6235, -124.0545, 'South Beach Marina'),
    marina(6, 44.81, -124.062, 'Depoe Bay'), // 11 miles north
  ];
  // A harbour missing from the map gives undefined, which fails toBe(false) as well as toBe(true).
  const hasBar = new Map(harboursWith(atNewport).map((harbour) => [harbour.name, harbour.hasBar]));
  // Thorsminde is marked itself. South Beach Marina comes from the elements above and gets its
  // value from a marked harbour nearby.
  expect(hasBar.get('Thorsminde')).toBe(true);
  expect(hasBar.get('South Beach Marina')).toBe(true);
  expect(hasBar.get('Depoe Bay')).toBe(false);
  expect(hasBar.get('Camaret')).toBe(false);
});

test('a way that was found without the newest danger of the map isn’t kept', async () => {
  // Both calls ask for the same two points, so the second would repeat the first result if that
  // had been kept.
  const milesToCherbourg = async () =>
    (await wayToHarbour({ lat: 49.6461, lng: -1.6206 }, { lat: 49.86, lng: -1.6 }))?.distanceNm;
  // Lies across the direct way, which is about 12.8 miles long. Going round either end takes more
  // than 14.
  tellBreakwaterDuringSearch({ lat: 49.8, lng: -1.68 }, { lat: 49.8, lng: -1.52 });
  // This search began without the breakwater and still gives the short way. The next one must
  // search again and go round, so the order of the two calls matters.
  expect(await milesToCherbourg()).toBeLessThan(14);
  expect(await milesToCherbourg()).toBeGreaterThan(15);
});
