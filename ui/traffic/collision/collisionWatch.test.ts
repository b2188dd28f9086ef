import * as v from 'valibot';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { MobEvent } from '../../safety/mob/mobEvent';

let close: () => void;
let app: Awaited<ReturnType<typeof load>>;

async function load() {
  const [alarms, boat, overlays, signalK, vessels, watch] = await Promise.all([
    import('../../core/alarm/alarms'),
    import('../../core/session/useBoat'),
    import('../../core/session/overlays'),
    import('../../onboard/signalk/useSignalK'),
    import('../ais/useAisVessels'),
    import('./collisionWatch'),
  ]);
  return { ...alarms, ...boat, ...overlays, ...signalK, ...vessels, ...watch };
}

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetModules();
  stubStorage();
  for (const name of ['addEventListener', 'removeEventListener']) vi.stubGlobal(name, vi.fn());
  app = await load();
  app.useSignalK.setState({ configured: true, status: 'connected' });
  app.setOverlay('showCPATCPA', true);
  close = app.openCollisionWatch();
});
afterEach(() => {
  close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The boat sails north from 0, 0; its position is told every second. */
function sail(seconds: number, boat: object | null = {}) {
  for (let i = 0; i < seconds; i++) {
    const newest = { lat: 0, lng: 0, at: Date.now(), source: 'instruments' as const, accuracyM: null };
    if (boat) app.useBoat.setState({ newest, position: newest, course: 0, speed: 6, ...boat });
    vi.advanceTimersByTime(1000);
  }
}

/** Two miles ahead on the opposite course, as it was so many minutes ago. */
function meet(mmsi: number, minutesAgo = 0, movement = {}) {
  const timestamp = Date.now() - 60_000 * minutesAgo;
  const ship = {
    mmsi,
    name: '',
    vesselType: 70,
    state: null,
    lat: 2 / 60,
    lng: 0,
    cog: 180,
    sog: 6,
    heading: null,
  };
  app.useAisVessels.setState({ targets: [{ ...ship, timestamp, ...movement }], heardAt: Date.now() });
}

const ring = () => app.soundingAlarm(app.useAlarms.getState())?.id ?? null;
const silence = () => app.useAlarms.getState().raised[0]?.alarm.strip?.answer?.press();

test('a ship rings until it is silenced, again after two minutes, and another one at once', () => {
  meet(1);
  sail(2);
  expect(ring()).toBe('collision');
  silence();
  sail(100);
  expect(ring()).toBeNull();
  meet(2);
  sail(2);
  expect(ring()).toBe('collision');
  silence();
  meet(1);
  sail(2);
  expect(ring()).toBeNull();
  sail(20);
  expect(ring()).toBe('collision');
});

test('the alarm for a ship that comes in half an hour and passes at about half a mile does not stutter', () => {
  const rings = new Set<string | null>();
  for (let i = 0; i < 60; i++) {
    meet(1, 0, { lat: 6 / 60, lng: (0.55 - 0.12 * Math.cos(i / 5)) / 60 });
    sail(2);
    rings.add(ring());
  }
  expect([...rings]).toEqual(['collision']);
  meet(1, 0, { lat: 6 / 60, lng: 0.8 / 60 });
  sail(2);
  expect(ring()).toBeNull();
});

test('of two ships that come together the alarm names one until the other is clearly sooner', () => {
  const names = new Set<unknown>();
  const meetBoth = (second: number) => {
    for (let i = 0; i < 20; i++) {
      meet(1, 0, { name: 'ONE', lat: (2 + 0.1 * Math.sin(i)) / 60 });
      const [one] = app.useAisVessels.getState().targets;
      app.useAisVessels.setState({
        targets: [one, { ...one, mmsi: 2, name: 'TWO', lat: second / 60 }] as never,
      });
      sail(2);
      names.add(app.useAlarms.getState().raised[0]?.values.name);
    }
    return [...names].splice(0);
  };
  expect(meetBoth(2.05)).toEqual(['ONE (+1 more)']);
  expect(meetBoth(1)).toContain('TWO (+1 more)');
});

test.each([
  { why: 'was last heard seven minutes ago', minutesAgo: 7, movement: { lat: 3 / 60 } },
  { why: 'tells no course', movement: { cog: null } },
  { why: 'tells no speed', movement: { sog: null } },
  { why: 'draws away', movement: { cog: 0, sog: 12 } },
  { why: 'is a beacon', movement: { mmsi: 970123456 } },
])('a ship that $why does not ring', ({ minutesAgo, movement }) => {
  meet(1, minutesAgo, movement);
  sail(2);
  expect(ring()).toBeNull();
});

test.each([
  { why: 'position', boat: { newest: null }, says: /position/ },
  { why: 'speed', boat: { speed: 0.4 }, says: /0\.5 kts/ },
  { why: 'course and heading', boat: { course: null, heading: null }, says: /course/ },
])('without $why the chart says that nobody watches, and an alarm that rings goes on', ({ boat, says }) => {
  meet(1);
  sail(2);
  sail(14, boat);
  expect(String(app.useCollisions.getState().lack)).toMatch(says);
  expect(ring()).toBe('collision');
});

test('a boat that drifts at about half a knot does not watch and not watch in turn', () => {
  const lacks = new Set<unknown>();
  for (let i = 0; i < 60; i++) {
    meet(1);
    sail(2, { speed: 0.6 + 0.2 * Math.sin(i) });
    lacks.add(app.useCollisions.getState().lack);
  }
  expect([...lacks]).toEqual([null]);
});

test.each([
  { why: 'at anchor', speed: 6, isAnchored: true, advice: '' },
  { why: 'that lies still', speed: 0.3, isAnchored: false, advice: '' },
  { why: 'under way', speed: 6, isAnchored: false, advice: expect.stringContaining('Alter course') },
])('a boat $why is told of a ship as its state asks', async ({ speed, isAnchored, advice }) => {
  const { dropAnchor, weighAnchor } = await import('../../safety/anchor/useAnchorAlarm');
  if (isAnchored) dropAnchor(0, 0);
  meet(1);
  sail(2);
  for (let i = 0; i < 9; i++) {
    meet(1);
    sail(10, { speed });
  }
  expect(ring()).toBe('collision');
  expect(app.useAlarms.getState().raised[0]?.values.advice).toEqual(advice);
  weighAnchor();
});

test('who goes back for somebody overboard is not told to hold course', async () => {
  const { useManOverboard } = await import('../../safety/mob/useManOverboard');
  const advice = () => {
    for (let i = 0; i < 4; i++) {
      meet(1, 0, { lng: -2 / 60, cog: 90 });
      sail(10);
    }
    return app.useAlarms.getState().raised.find(({ alarm }) => alarm.id === 'collision')?.values.advice;
  };
  expect(advice()).toContain('Maintain course');
  useManOverboard.setState({ event: v.parse(MobEvent, {}) });
  expect(advice()).toBe('');
});

test('a lost source, or one without a receiver, is no clear sea', () => {
  sail(2);
  expect(String(app.useCollisions.getState().lack)).toMatch(/last hour/);
  app.useSignalK.setState({ status: 'disconnected' });
  sail(2);
  expect(String(app.useCollisions.getState().lack)).toMatch(/no source/);
});

test('ships that fall silent together end the watch, not the alarm: it counts on until the ship has passed', () => {
  const stopTelling = app.keepAisVessels();
  const minutesLeft = () => app.useAlarms.getState().raised[0]?.values.tcpa;
  const hearOwnTransponder = () => app.hearAis(Date.now(), { lat: 0, lng: 0 }, true);
  sail(2);
  // 3 NM ahead, towards the boat at 12 kn
  const movement = { lat: 3 / 60, lng: 0, cog: 180, sog: 12, heading: null, timestamp: Date.now() };
  app.hearAisMovement(1, movement);
  sail(60);
  expect(app.useCollisions.getState().lack).toBeNull();
  expect(minutesLeft()).toBe(9);
  for (let minute = 1; minute < 12; minute++) {
    hearOwnTransponder();
    sail(60);
  }
  expect(String(app.useCollisions.getState().lack)).toMatch(/hears nobody/);
  expect(minutesLeft()).toBe(2); // 0.6 NM at 18 kn
  expect(app.useCollisions.getState().encounters).toHaveLength(1);
  silence();
  sail(50);
  expect(ring()).toBe('collision-blind');
  sail(20); // half of the two minutes is over
  expect(ring()).toBe('collision');
  sail(6 * 60);
  expect(ring()).toBe('collision-blind');
  expect(String(app.useCollisions.getState().lack)).toMatch(/hears nobody/);
  stopTelling();
});

test.each([
  { who: 'far off', miles: 12, sog: 20, hasTransponder: true, passesIn: 36 },
  { who: 'far off, without an own transponder', miles: 12, sog: 20, hasTransponder: false, passesIn: 36 },
  { who: 'nearly still', miles: 1.5, sog: 1.8, hasTransponder: true, passesIn: 50 },
])('a ship $who that falls silent rings no more, but is told until it has passed by reckoning', (ship) => {
  const stopTelling = app.keepAisVessels();
  const notice = () => app.useAlarms.getState().raised[0];
  sail(2);
  const movement = { lat: ship.miles / 60, lng: 0, cog: 180, sog: ship.sog, heading: null };
  app.hearAisMovement(1, { ...movement, timestamp: Date.now() });
  sail(5 * 60);
  expect(ring()).toBe('collision');
  for (let minute = 6; minute < ship.passesIn; minute++) {
    if (ship.hasTransponder) app.hearAis(Date.now(), { lat: 0, lng: 0 }, true);
    sail(60);
    if (minute > 6) expect(notice()?.values.age).toBe(minute);
  }
  expect(notice()?.alarm).toMatchObject({ id: 'collision-unheard' });
  expect(notice()?.alarm.sound).toBeUndefined();
  expect(app.useCollisions.getState().encounters).toMatchObject([{ mmsi: 1, isFaded: true }]);
  sail(3 * 60);
  expect(notice()).toBeUndefined();
  stopTelling();
});

test('ships at their berths do not ring, whatever speed their receivers make up; one that leaves does', () => {
  const stopTelling = app.keepAisVessels();
  const hear = (mmsi: number, north: number, sog: number) => {
    const lat = (north + 0.008 * Math.sin(mmsi + Date.now())) / 60;
    const cog = (mmsi * 47 + Date.now() / 500) % 360;
    app.hearAisMovement(mmsi, { lat, lng: 0, cog, sog, heading: null, timestamp: Date.now() });
  };
  for (let look = 0; look < 60; look++) {
    for (let mmsi = 1; mmsi <= 60; mmsi++) hear(mmsi, 0.1 + mmsi / 200, (mmsi % 6) / 10);
    sail(10);
    expect(ring()).toBeNull();
  }
  for (let look = 0; look < 20; look++) {
    hear(7, 0.2 + look * 0.0025, 0.9);
    sail(10);
  }
  expect(ring()).toBe('collision');
  stopTelling();
});

test('a ship silenced while nobody knows where the boat is rings again after two minutes, and stays on the chart', () => {
  const lost = { newest: null, position: null };
  meet(1);
  sail(2);
  sail(10, lost);
  silence();
  sail(100, lost);
  expect(ring()).toBe('collision-blind');
  expect(app.useCollisions.getState().encounters).toHaveLength(1);
  sail(30, lost);
  expect(ring()).toBe('collision');
});

test.each([
  { what: 'stops in the boat’s way', after: { sog: 0 } },
  { what: 'stops, and drifts at anchor', after: { sog: 0.9, liesStill: true } },
  { what: 'tells no course and speed any more', after: { cog: null, sog: null } },
])('a ship that rang and $what rings on until the boat is past it', ({ after }) => {
  const pass = (miles: number, movement = {}) => {
    meet(1, 0, { lat: miles / 60, cog: 180, sog: 10, ...movement });
    sail(10);
  };
  pass(1);
  for (let miles = 0.9; miles > 0.1; miles -= 0.02) {
    pass(miles, after);
    expect(ring()).toBe('collision');
  }
  for (let miles = 0.1; miles > -1.2; miles -= 0.02) pass(miles, after);
  expect(ring()).toBeNull();
});

test('a ship that stops dead in the boat’s way rings, though its way would have led it clear', () => {
  // 10 kn to the east, past the bow a mile before the boat comes there
  for (let i = 0; i < 30; i++) {
    meet(1, 0, { lat: 1.5 / 60, lng: (i - 30) / 36 / 60, cog: 90, sog: 10 });
    sail(10);
    expect(ring()).toBeNull();
  }
  for (let i = 0; i < 15; i++) {
    meet(1, 0, { lat: 1.5 / 60, cog: 90, sog: 0 });
    sail(10);
  }
  expect(ring()).toBe('collision');
});

test('a ship that rang rings again when it turns back towards a boat that has stopped', () => {
  meet(1);
  sail(2);
  expect(ring()).toBe('collision');
  meet(1, 0, { cog: 150 });
  sail(90, { speed: 0.2 });
  expect(ring()).toBeNull();
  meet(1);
  sail(90, { speed: 0.2 });
  expect(ring()).toBe('collision');
});

test('whoever watches blindly is not told to stand on', () => {
  const advice = () => app.useAlarms.getState().raised[0]?.values.advice;
  // From port, 30 minutes off
  meet(1, 0, { lat: 3 / 60, lng: -3 / 60, cog: 90 });
  app.useBoat.setState({ position: null });
  for (let i = 0; i < 30; i++) {
    const lat = (i * 6) / 3600 / 60;
    const newest = { lat, lng: 0, at: Date.now(), source: 'instruments' as const, accuracyM: null };
    sail(1, { newest, position: newest });
  }
  expect(advice()).toMatch(/stand-on/);
  sail(10, { newest: null, position: null });
  expect(ring()).toBe('collision');
  expect(advice()).toBe('');
});

test('a ship that rang and anchors beside a boat at rest is quiet', () => {
  meet(1);
  sail(2);
  expect(ring()).toBe('collision');
  meet(1, 0, { lat: 0.2 / 60, sog: 0 });
  sail(90, { speed: 0.2 });
  expect(ring()).toBeNull();
});

test('a ship of another ocean does not prove that the sea round the boat is watched', () => {
  const stopTelling = app.keepAisVessels();
  sail(2);
  const movement = { lat: 50, lng: -5, cog: 180, sog: 12, heading: null, timestamp: Date.now() };
  app.hearAisMovement(1, movement);
  sail(2);
  expect(String(app.useCollisions.getState().lack)).toMatch(/nothing heard/);
  stopTelling();
});

const lost = { newest: null, speed: null, course: null };
const silenceBlindness = () =>
  app.useAlarms
    .getState()
    .raised.find(({ alarm }) => alarm.id === 'collision-blind')
    ?.alarm.strip?.answer?.press();
/** Clear of the boat, and heard all the time. */
const seeFor = (seconds: number) => {
  for (let second = 0; second < seconds; second += 10) {
    meet(1, 0, { lng: 1, cog: 90 });
    sail(10);
  }
};

test('a watch that goes blind under way sounds after a minute; silenced, it does so again only once it has seen for ten', () => {
  seeFor(60);
  sail(50, lost);
  expect(ring()).toBeNull();
  sail(20, lost);
  expect(ring()).toBe('collision-blind');
  silenceBlindness();
  seeFor(9 * 60);
  sail(300, lost);
  expect(ring()).toBeNull();
  seeFor(11 * 60);
  sail(70, lost);
  expect(ring()).toBe('collision-blind');
  seeFor(10);
  expect(ring()).toBeNull();
});

test.each([
  { why: 'at a desk', before: () => sail(10, lost) },
  { why: 'that has moored', before: () => { seeFor(60); sail(60, { speed: 0.1 }); } }, // biome-ignore format: a row
  { why: 'that never had a receiver', before: () => sail(300) },
])('a boat $why has no watch that could go blind', ({ before }) => {
  before();
  sail(600, lost);
  expect(ring()).toBeNull();
});

test('a watch that was blind, or goes so, after a restart under way still sounds; days later it does not', async () => {
  seeFor(60);
  const restart = async () => {
    close();
    vi.resetModules();
    app = await load();
    app.setOverlay('showCPATCPA', true);
    close = app.openCollisionWatch();
    sail(70, lost);
    return ring();
  };
  expect(await restart()).toBe('collision-blind');
  vi.setSystemTime(Date.now() + 2 * 86_400_000);
  expect(await restart()).toBeNull();
});

/** The receiver repeats its last place at 0 kn, and half a minute later that is taken back. */
const repeatLastPlace = (seconds: number) => sail(seconds, { speed: 0 });
const takeBack = (agoS: number) => {
  const position = { lat: 0, lng: 0, at: Date.now() - 1000 * agoS, source: 'instruments', accuracyM: null };
  sail(70, { ...lost, position });
};

test.each([
  { why: 'after half a minute at 0 kn', restS: 30, lostS: 30, rings: 'collision-blind' },
  { why: 'of a boat that had stopped before', restS: 60, lostS: 30, rings: null },
])('a lost fix that is noticed $why: $rings', ({ restS, lostS, rings }) => {
  seeFor(60);
  repeatLastPlace(restS);
  takeBack(lostS);
  expect(ring()).toBe(rings);
});

test('a new start while a lost receiver still says 0 kn forgets no watch', async () => {
  seeFor(60);
  repeatLastPlace(18);
  close();
  vi.resetModules();
  app = await load();
  app.useSignalK.setState({ configured: true, status: 'connected' });
  app.setOverlay('showCPATCPA', true);
  close = app.openCollisionWatch();
  repeatLastPlace(12);
  takeBack(12);
  expect(ring()).toBe('collision-blind');
});

test('a boat that makes between 0.4 and 1 kn has a watch, whatever the last reading said', () => {
  for (let i = 0; i < 30; i++) {
    meet(1, 0, { lng: 1, cog: 90 });
    sail(1, { speed: i % 3 ? 0.9 : 0.4 });
  }
  meet(1, 0, { lng: 1, cog: 90 });
  sail(2, { speed: 0.4 });
  sail(70, lost);
  expect(ring()).toBe('collision-blind');
});

test('an hour asleep is told', async () => {
  const { useProblems } = await import('../../core/store/problems');
  seeFor(60);
  vi.setSystemTime(Date.now() + 3_600_000);
  seeFor(10);
  expect(useProblems.getState().problems.map(({ id }) => id)).toEqual(['collisions-not-watched']);
});

test('a ship that comes in two minutes rings again after one, and then every two', () => {
  const comes = (seconds: number) => {
    for (let second = 0; second < seconds; second += 2) {
      meet(1, 0, { lat: 0.4 / 60 });
      sail(2);
    }
    return ring();
  };
  expect(comes(10)).toBe('collision');
  silence();
  expect(comes(50)).toBeNull();
  expect(comes(20)).toBe('collision');
  silence();
  expect(comes(110)).toBeNull();
  expect(comes(20)).toBe('collision');
});

test.each([
  { what: 'moored ships that fall silent together are no deaf receiver', sog: 0, rings: null },
  { what: 'a ship under way near the boat that falls silent is one', sog: 8, rings: 'collision-blind' },
])('$what, also when they were told before the boat’s place was known', ({ sog, rings }) => {
  const stopTelling = app.keepAisVessels();
  app.useBoat.setState({ position: null, newest: null });
  for (let mmsi = 1; mmsi <= 6; mmsi++)
    app.hearAisMovement(mmsi, {
      lat: 0.06,
      lng: 0.02 + mmsi / 600,
      cog: 0,
      sog,
      heading: null,
      timestamp: Date.now(),
    });
  sail(5 * 60 + 30);
  expect(ring()).toBe(rings);
  stopTelling();
});

test('a quiet day rings nothing: from the desk out of a full harbour, over an empty sea, and into a berth', () => {
  const stopTelling = app.keepAisVessels();
  const rung = new Set<string | null>();
  let miles = 0;
  /** Of the harbour at 0° N 0° E the ships are heard within 12 NM, of the other one, 40 NM to the north, too. */
  const hearHarbours = () => {
    for (let mmsi = 1; mmsi <= 12; mmsi++) {
      const north = mmsi <= 6 ? 0 : 40;
      if (Math.abs(miles - north) > 12) continue;
      const movement = {
        lat: (north + 0.001) / 60,
        lng: (0.3 + mmsi / 10) / 60,
        cog: mmsi * 30,
        heading: null,
      };
      app.hearAisMovement(mmsi, { ...movement, sog: (mmsi % 5) / 10, timestamp: Date.now() });
    }
  };
  const spend = (minutes: number, speed: number | null) => {
    for (let second = 0; second < minutes * 60; second += 10) {
      const at = { lat: miles / 60, lng: 0, at: Date.now(), source: 'instruments' as const, accuracyM: null };
      if (speed === null) app.useBoat.setState({ speed: null, course: null });
      else app.useBoat.setState({ newest: at, position: at, course: speed > 0 ? 0 : null, speed });
      if (speed !== null) {
        hearHarbours();
        app.hearAis(Date.now(), at, true);
      }
      vi.advanceTimersByTime(10_000);
      miles += (speed ?? 0) / 360;
      rung.add(ring());
    }
  };
  spend(20, null);
  spend(20, 0.1);
  spend((40 * 60) / 6, 6);
  spend(10, 0.2);
  app.useSignalK.setState({ status: 'disconnected' });
  spend(60, null);
  expect([...rung]).toEqual([null]);
  stopTelling();
});
