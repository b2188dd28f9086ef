import * as v from 'valibot';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HOUR_MS } from '../../../common/utcTime';
import { useLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { undoLast } from '../../core/kit/undo';
import { alongDrawnLine, withNumbers } from '../export/alongDrawnLine';
import { sanitizeNmeaName } from '../export/nmeaRoute';
import { gpxRouteFile } from '../gpx/gpxFile';
import { parseGpxRoutes } from '../gpx/gpxRoutes';
import { isReversed } from './alongRoute';
import { hasComputedWay, TURNING_POINT_ID } from './computedPassage';
import { linkedPassage } from './linkedPassage';
import { sharedPassage, withSharedPassage } from './sharedPassage';
import { decodeSharedRoute, encodeRouteShare } from './shareLink';
import { shownWaypoint } from './shownWaypoint';
import { routeName, UserRoute } from './userRoute';
import { activeRoute, useUserRoutes } from './useUserRoutes';

const SATURDAY = Date.UTC(2027, 0, 2, 6);
const MONDAY = Date.UTC(2027, 0, 4, 6);
const waypoints = [
  { id: 'wp-1', lat: 48.5, lng: -5.1, name: 'Ushant' },
  { id: 'iso-1-1', lat: 47, lng: -6 },
  { id: 'iso-1-2', lat: 46, lng: -7 },
  { id: 'wp-2', lat: 43.4, lng: -8.4, name: 'A Coruña', note: 'Call VHF 12' },
];
const wait = { fromMs: SATURDAY + 10 * HOUR_MS, untilMs: SATURDAY + 27.5 * HOUR_MS };
const computedPassage = {
  departureMs: SATURDAY,
  way: waypoints.map(({ lat, lng }) => ({ lat, lng })),
  isImported: false,
  goesRoundStream: false,
  waits: [{ ...wait, waypointId: 'iso-1-2', isForStream: false }],
};

const { importRoutes } = useUserRoutes.getState();
const route = () => activeRoute(useUserRoutes.getState()) as UserRoute;
const shown = (language: 'en' | 'fr' = 'en') => {
  const points = route().waypoints.map((waypoint) => shownWaypoint(route(), waypoint, textsIn(language)));
  return { name: routeName(route()), waits: points.filter(({ note }) => /Wait|Attendre/.test(note ?? '')) };
};

beforeEach(() => {
  vi.useFakeTimers({ now: SATURDAY - 72 * HOUR_MS, toFake: ['Date'] });
  useLanguage.setState({ language: 'en' });
  const plan = { departureMs: SATURDAY, speedKn: 6 };
  importRoutes([{ name: 'Ushant → A Coruña', waypoints, plan, computedPassage }]);
});

afterEach(() => void vi.useRealTimers());

test('the departure and the waits are told in the language of now, the name short enough for plotters', () => {
  const note = 'Wait here 17h30 for bad weather to pass, from Sat 2 Jan 16:00 UTC to Sun 3 Jan 09:30 UTC';
  expect(shown()).toMatchObject({
    name: 'Sat 06:00 · Ushant → A Coruña',
    waits: [{ name: 'WAIT 18h', note }],
  });
  useLanguage.setState({ language: 'fr' });
  const [french] = shown('fr').waits;
  expect(french?.note).toMatch(/^Attendre ici 17\sh\s30 .* du sam\. 2 /);
  expect(sanitizeNmeaName(french?.name ?? '')).toBe('ATTENTE_18_h');
  expect(shown('fr').name).toBe('sam. 06:00 · Ushant → A Coruña');
});

test.each([
  { change: 'leaves now', departureMs: null, name: 'Ushant → A Coruña', waits: 0 },
  {
    change: 'leaves two hours late',
    departureMs: SATURDAY + 2 * HOUR_MS,
    name: 'Sat 08:00 · Ushant → A Coruña',
    waits: 1,
  },
  {
    change: 'leaves a day earlier',
    departureMs: SATURDAY - 24 * HOUR_MS,
    name: 'Fri 06:00 · Ushant → A Coruña',
    waits: 0,
  },
  { change: 'leaves on Monday', departureMs: MONDAY, name: 'Mon 06:00 · Ushant → A Coruña', waits: 0 },
  { change: 'is reversed', isReversed: true, name: 'Sat 06:00 · A Coruña → Ushant', waits: 0 },
  { change: 'gets a name', named: 'Home', name: 'Sat 06:00 · Home', waits: 1 },
])('a changed route that $change is called "$name" and tells $waits waits', (row) => {
  const { departureMs = SATURDAY, isReversed = false, named = '', name, waits } = row;
  const { removeWaypoint, planPassage, reverseRoute, renameRoute } = useUserRoutes.getState();
  removeWaypoint(route().id, 'iso-1-1');
  planPassage({ departureMs });
  if (isReversed) reverseRoute(route().id);
  if (named) renameRoute(route().id, named);
  expect([shown().name, shown().waits.length]).toEqual([name, waits]);
});

/** The active route as `routeToExport` makes it, where no leg is closed. */
const exported = () => {
  const points = route().waypoints.map((waypoint) => shownWaypoint(route(), waypoint, textsIn('en')));
  const waypoints = withNumbers(alongDrawnLine(points));
  return { name: routeName(route()), waypoints, passage: sharedPassage(route()) };
};

const linkText = () => {
  const points = route().waypoints.map((waypoint) => shownWaypoint(route(), waypoint, textsIn('en')));
  return encodeRouteShare(routeName(route()), points, linkedPassage(route()));
};
const openLink = (text: string) => importRoutes([decodeSharedRoute(text) ?? expect.fail('unreadable')]);

test.each([
  {
    by: 'a GPX file',
    share() {
      const { name, waypoints, passage } = exported();
      const routes = parseGpxRoutes(gpxRouteFile(name, waypoints, new Date(), passage));
      importRoutes(routes.map(withSharedPassage));
    },
  },
  {
    by: 'a link',
    share: () => openLink(linkText()),
  },
  {
    by: 'a link of an earlier version',
    share() {
      const passage = sharedPassage(route());
      openLink(btoa(encodeURIComponent(JSON.stringify({ name: 'Sat 06:00', waypoints: [[1, 2]], passage }))));
    },
  },
])(
  'a route that comes back by $by tells its departure once, and waits only as long as it has them',
  ({ share }) => {
    const before = shown();
    const { id } = route();
    share();
    expect(route().id).not.toBe(id);
    expect(shown()).toMatchObject({
      name: before.name,
      waits: [{ name: 'WAIT 18h', note: before.waits[0]?.note }],
    });
    expect(hasComputedWay(route())).toBe(true);
    const marks = route().waypoints.filter(({ id }) => !id.startsWith(TURNING_POINT_ID));
    expect(marks).toMatchObject([{ name: 'Ushant' }, { name: 'A Coruña', note: 'Call VHF 12' }]);
    useUserRoutes.getState().planPassage({ departureMs: MONDAY });
    expect(shown()).toEqual({ name: 'Mon 06:00 · Ushant → A Coruña', waits: [] });
  },
);

test('a route that was changed, sent and then reversed has no waits, and its way isn’t the computed one', () => {
  useUserRoutes.getState().removeWaypoint(route().id, 'iso-1-1');
  openLink(linkText());
  expect([hasComputedWay(route()), shown().waits.length]).toEqual([false, 1]);
  useUserRoutes.getState().reverseRoute(route().id);
  expect(shown().waits).toEqual([]);
});

test.each([
  {
    change: 'reversed',
    by: (file: string) => file.replace(/( *<rtept.*<\/rtept>\n)( *<rtept.*<\/rtept>\n)/s, '$2$1'),
  },
  { change: 'moved', by: (file: string) => file.replace('lat="43.400000"', 'lat="43.401000"') },
  { change: 'renamed', by: (file: string) => file.replace('<name>Ushant', '<name>Ouessant') },
])('a GPX route whose points another program has $change comes back so', ({ by }) => {
  const { name, waypoints, passage } = exported();
  const file = gpxRouteFile(name, waypoints, new Date(), passage);
  expect(parseGpxRoutes(file)[0]?.passage).toBe(passage);
  expect(by(file)).not.toBe(file);
  expect(parseGpxRoutes(by(file))[0]?.passage).toBeUndefined();
});

test.each([1e300, Date.UTC(3000, 0)])('times of a hostile link are ignored: %s', (untilMs) => {
  const waits = [{ ...computedPassage.waits[0], untilMs }];
  const passage = {
    name: 'Home',
    waypoints,
    plan: { departureMs: untilMs },
    computedPassage: { ...computedPassage, waits },
  };
  const shared = withSharedPassage({ name: 'Home', waypoints, passage: JSON.stringify(passage) });
  expect(shared).toMatchObject({ plan: { departureMs: null }, computedPassage: undefined });
});

test('a record in another form is ignored', () => {
  const received = { name: 'Sat 06:00 · Home', waypoints };
  expect(withSharedPassage({ ...received, passage: '{"name":5}' })).toEqual(received);
});

test('the way is the computed one until the sailor changes it, and again when he undoes that', () => {
  expect(hasComputedWay(route())).toBe(true);
  useUserRoutes.getState().removeWaypoint(route().id, 'iso-1-2');
  expect([hasComputedWay(route()), shown().waits]).toEqual([false, []]);
  undoLast();
  expect([hasComputedWay(route()), shown().waits.length]).toEqual([true, 1]);
});

test('a route that was stored with its departure and waits as texts is converted, and keeps what the sailor wrote', () => {
  const [ushant, corner, waiting, end] = waypoints;
  const stream = 'Wait here 3h for the stream to turn, from Sat 2 Jan 06:00 UTC to Sat 2 Jan 09:00 UTC';
  const start = { ...ushant, note: stream };
  const own = { ...corner, name: 'Wait for Tom', note: 'Wait here 2 hours' };
  const note = 'Attendre ici 17h30 que le mauvais temps passe, du sam. 2/1 16:00 UTC au dim. 3/1 09:30 UTC';
  const stored = {
    id: 'r-1',
    name: 'sam. 06:00 · Ushant → A Coruña',
    waypoints: [start, own, { ...waiting, name: 'ATTENTE 18 h', note, wait }, end],
    plan: { departureMs: SATURDAY, speedKn: 6 },
    computedForMs: SATURDAY,
  };
  const converted = v.parse(UserRoute, stored);
  expect(converted).toMatchObject({ name: 'Ushant → A Coruña', computedPassage });
  expect(converted.waypoints).toEqual([start, own, waiting, end]);
  expect(v.parse(UserRoute, converted)).toEqual(converted);
  const drawn = { ...stored, waypoints: [start, { ...own, id: 'wp-3' }, end], computedForMs: undefined };
  expect(v.parse(UserRoute, drawn).name).toBe(stored.name);
});

test.each([
  { way: 'ABCD', now: 'ABCD', reversed: false },
  { way: 'ABCD', now: 'DCA', reversed: true },
  { way: 'ABCA', now: 'ACBA', reversed: true },
  { way: 'ABCB', now: 'ABCB', reversed: false },
  { way: 'ABCB', now: 'BCBA', reversed: true },
  { way: 'ABCBA', now: 'ABCBA', reversed: false },
])('a way $way that is now $now is reversed: $reversed', ({ way, now, reversed }) => {
  const placesOf = (names: string) => [...names].map((name) => ({ lat: 50, lng: name.charCodeAt(0) }));
  expect(isReversed(placesOf(now), placesOf(way))).toBe(reversed);
});
