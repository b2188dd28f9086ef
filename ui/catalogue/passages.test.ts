/*
 * Checks the built-in catalogue against the coastline, the English and French texts and the
 * country guides, then pins down the lookups by id, the legs of voyages and the cleaning of
 * waypoints. The checks of the whole catalogue filter ROUTES or DAVIVUS down to the offenders and
 * expect an empty list, so a failure names them. Other tests expect particular ids, areas and sea
 * marks, so an edit of the passage data can require an edit here.
 */
import { expect, test } from 'vitest';
import { closedStretches } from '../../common/land/closedStretches';
import { readLand } from '../../common/land/readLand';
import { type LatLng, pathLengthNm } from '../../common/sphere';
import { passages as english } from '../../content/passages/en';
import { passages as french } from '../../content/passages/fr';
import { textsIn } from '../core/i18n/texts';
import { countryOf } from '../countries/destinations';
import { distanceToSegmentNm } from '../harbours/pilot/nearbyPois';
import { areaOf } from './areas';
import { routeName, voyageName } from './names';
import { DAVIVUS, davivusForRoute, findRouteById, ROUTES } from './passages';
import { isSeaMark } from './placeNames';
import { medianOf, removeWaypointSpikes } from './removeWaypointSpikes';
import { variantOf } from './selectCatalogRoute';
import { analyzeDavivuLegs, totalDistanceNm } from './voyageLegs';

const idsOf = (list: readonly { id: string }[]) => list.map(({ id }) => id);

test('no variant crosses land, and the stored distances are right', () => {
  // Comes before the legs are tested: closedStretches is given just two positions, so the land has
  // to be loaded by then.
  readLand();
  const variants = ROUTES.flatMap((route) => route.variants);
  // `slice(1)` shifts the index by one, so `waypoints[i]` is the start of the leg that ends at
  // `to`.
  const closedVariants = variants.filter(({ waypoints }) =>
    waypoints.slice(1).some((to, i) => closedStretches(waypoints[i] as LatLng, to).length > 0),
  );
  expect(idsOf(closedVariants)).toEqual([]);
  // A stored distance of 100 passes if the legs add up to 100.9 miles, but not at 101.1.
  const wrongDistances = variants.filter(
    ({ waypoints, distanceNm }) => Math.abs(pathLengthNm(waypoints) - distanceNm) > 1,
  );
  expect(idsOf(wrongDistances)).toEqual([]);
});

test.each([
  ['Selvagem Pequena', 30.035, -16.03], ['Sula Sgeir', 59.094, -6.158], ['Munken', 61.34, -6.66], ['Eldey', 63.741, -22.958],
  ['Prickly Pear Cays', 18.27, -63.18], ['Redonda', 16.94, -62.35], ['Petite Terre', 16.17, -61.11], ['Ilhéu do Farol', 32.726, -16.655],
  ['the Diamond Rock', 14.4425, -61.0395], ['the Chickens', -35.885, 174.767],
  ['the Manacles', 50.045, -5.04], ['Race Rocks', 48.298, -123.532], ['Isla Bona', 8.57, -79.59], ['Flinders Reef', -26.977, 153.487],
])('variants keep clear of %s, which the built-in coastline lacks', (_, lat, lng) => {
  // Measures to the whole leg, as a leg can graze an islet though both its waypoints lie far off.
  // The position is a single point, so the 2.5 miles must also cover the extent of the land around
  // it.
  const tooClose = ROUTES.flatMap((route) => route.variants).filter(({ waypoints }) =>
    waypoints.slice(1).some((to, i) => distanceToSegmentNm({ lat, lng }, waypoints[i] as LatLng, to) < 2.5),
  );
  expect(idsOf(tooClose)).toEqual([]);
}); // biome-ignore format: a table

test('variants begin or end at no sea marks but these', () => {
  const ends = ROUTES.flatMap((route) => route.variants).flatMap(({ waypoints }) => [
    waypoints[0],
    waypoints.at(-1),
  ]);
  const marks = new Set(ends.flatMap((end) => (end && isSeaMark(end.name) ? end.name : [])));
  // The comparison is exact: a new mark fails, and so does a listed one that no variant uses any
  // more.
  expect([...marks].sort()).toEqual([
    'Bergen, Marstein W',
    'Nuuk SW',
    'Prince Rupert, Triple Island W',
    'Stavanger, Kvitsøy S',
    'Tromsø, Fugløya NW',
    'Yucatan SE',
  ]);
});

test('every passage and voyage has a name and description in both languages, and the countries at the ends of passages have a guide', () => {
  for (const { routes, voyages } of [english, french]) {
    expect(ROUTES.filter(({ id }) => !routes[id])).toEqual([]);
    expect(DAVIVUS.filter(({ id }) => !voyages[id])).toEqual([]);
  }
  const en = textsIn('en');
  const fr = textsIn('fr');
  // A French name equal to the id or to the English name counts as untranslated.
  expect(
    idsOf(ROUTES.filter((route) => [route.id, routeName(route, en)].includes(routeName(route, fr)))),
  ).toEqual([]);
  expect(
    idsOf(DAVIVUS.filter((plan) => [plan.id, voyageName(plan, en)].includes(voyageName(plan, fr)))),
  ).toEqual([]);
  // Overviews have null areas and add nothing here, nor do areas without a country.
  const countries = ROUTES.flatMap(({ areas }) => areas ?? []).flatMap((area) => areaOf(area).country ?? []);
  expect(countries.filter((id) => !countryOf(id))).toEqual([]);
});

// AN101 has the variants A to C, AN153 has no A, and AN144 has none at all.
test('without a valid variant id the first variant is chosen, whatever its letter', () => {
  const chosenVariantId = (id: string, variant: string | null) => {
    const route = findRouteById(id);
    return route && (variantOf(route, variant)?.id ?? null);
  };
  expect(chosenVariantId('AN153', null)).toBe('AN153B');
  expect(chosenVariantId('AN101', 'AN101C')).toBe('AN101C');
  expect(chosenVariantId('AN101', 'AN101Z')).toBe('AN101A');
  expect(chosenVariantId('AN144', null)).toBeNull();
  // Ids are matched exactly, including case.
  expect(findRouteById('an101')).toBeNull();
});

// AN121 is the passage from the Canary Islands to the Lesser Antilles, AN121A one of its variants, and A15b a voyage.
test('the voyages that include a passage are found by its id, not by that of a variant', () => {
  // The order is that of DAVIVUS, which the filter keeps.
  expect(idsOf(davivusForRoute('AN121'))).toEqual(['A15b', 'A15c', 'A16a', 'A16b', 'A16c', 'A18b']);
  expect(idsOf(davivusForRoute('AN123'))).toEqual(['A10b']);
  expect(davivusForRoute('AN101')).toEqual([]);
  expect(davivusForRoute('AN121A')).toEqual([]);
});

test('the voyage round the world ends where it began, and the catalogue lacks a passage for one of its legs', () => {
  const world = DAVIVUS.find(({ id }) => id === 'W1a');
  const legs = world ? analyzeDavivuLegs(world) : [];
  // The array must match in length too, so this leg is the only one without a passage.
  expect(legs.filter(({ route }) => !route)).toMatchObject([
    { areas: ['Eastern Australia', 'Northern Australia'], months: [[5, 7]], distanceNm: null, storms: null },
  ]);
  expect(legs[0]?.areas[0]).toBe(legs.at(-1)?.areas[1]);
  expect(world && totalDistanceNm(world)).toBeGreaterThan(21_600); // the length of the equator
  // The passage PS13 may begin in April, when the South Pacific still has cyclones.
  expect(legs.find(({ route }) => route?.id === 'PS13')?.storms).toEqual([[4, 4]]);
  // "None or rare" isn't a season that a leg could keep clear of.
  expect(legs.filter(({ route, storms }) => storms && route?.tropicalStorms?.length === 0)).toEqual([]);
});

test('a mistyped waypoint in another ocean is dropped, a long leg stays', () => {
  // The median leg is about 212 miles, so the limit is about 1,060. Both legs at index 2 exceed
  // 3,000; those at [29.15, -94.4167], about 610 and 790, stay below it.
  const way = [
    [12.05, -68.9], [16.8333, -78.2833], [38.6, -9.4], [24.2116, -80.7988], [22.8332, -83.9503], [20.1833, -87], [20.3917, -87.05],
    [21.1833, -86.7], [21.2333, -86.7617], [21.25, -86.7583], [21.7667, -86.7667], [29.15, -94.4167], [17.5, -87.9],
  ].map(([lat = 0, lng = 0]) => ({ lat, lng })); // biome-ignore format: a table
  expect(removeWaypointSpikes(way)).toEqual(way.toSpliced(2, 1));
  // Three waypoints are fewer than the minimum of four, so even the stray one stays.
  expect(removeWaypointSpikes(way.slice(0, 3))).toHaveLength(3);
});

test('the median of an even number of values is the mean of the middle two; without values it is 0', () => {
  // For 1, 3, 5 both middle indexes are 1, which gives 3; for 1, 2, 3, 4 they are 1 and 2, which
  // gives 2.5.
  expect([medianOf([5, 1, 3]), medianOf([4, 1, 3, 2]), medianOf([])]).toEqual([3, 2.5, 0]);
});
