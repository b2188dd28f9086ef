import { expect, type Page } from '@playwright/test';
import { wrapNmeaSentence } from '../common/nmea';
import { positionSentence } from './aisSentence';
import { type Boat, launchBoat } from './boat';
import { openBrivanta } from './brivanta';
import { test } from './ending';
import { type QuickClock, quicken, quickNow } from './quickClock.mjs';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

/** A satellite receiver without satellites repeats its last place, or sends a sentence without anything in it. */
type Fix = 'good' | 'repeated' | 'empty' | 'off';

interface Place {
  lat: number;
  lon: number;
}

/** A boat at sea, its instruments and the page with its watches, all by one quick clock. */
class Passage {
  fix: Fix = 'good';
  /** What its AIS receiver hears. */
  ships: (now: number) => readonly string[] = () => [];
  speedKn = 0;
  readonly boat: Boat;
  readonly at: Place;
  private page: Page;
  private clock: QuickClock;
  private last: Place;
  private movedAt: number;
  private heardAt = 0;
  private timer: NodeJS.Timeout;

  constructor(boat: Boat, page: Page, clock: QuickClock, at: Place) {
    this.boat = boat;
    this.page = page;
    this.clock = clock;
    this.at = at;
    this.last = { ...at };
    this.movedAt = this.now();
    this.timer = setInterval(() => this.speak(), 1000 / clock.rate);
    page.once('close', () => clearInterval(this.timer));
  }

  now = () => quickNow(this.clock);

  /** Due south. */
  private speak() {
    const now = this.now();
    this.at.lat -= (this.speedKn * (now - this.movedAt)) / HOUR_MS / 60;
    this.movedAt = now;
    const sentences = this.receiver(now);
    if (now - this.heardAt > 10_000) {
      this.heardAt = now;
      sentences.push(...this.ships(now));
    }
    if (sentences.length > 0) this.boat.hears(sentences);
  }

  private receiver(now: number): string[] {
    if (this.fix === 'off') return [];
    const isGood = this.fix === 'good';
    if (isGood) this.last = { ...this.at };
    const [date, time] = new Date(now).toISOString().split('T') as [string, string];
    const [year, month, day] = date.slice(2).split('-');
    const clock = time.slice(0, 8).replaceAll(':', '');
    const { lat, lon } = this.last;
    const minutes = (degrees: number, width: number) =>
      String(Math.floor(degrees)).padStart(width, '0') + ((degrees % 1) * 60).toFixed(4).padStart(7, '0');
    const place = `${minutes(lat, 2)},N,${minutes(lon, 3)},E`;
    const gga =
      this.fix === 'empty'
        ? `GPGGA,${clock},,,,,0,,,,,,,,`
        : `GPGGA,${clock},${place},${isGood ? 1 : 0},08,1.0,10,M,0,M,,`;
    const speed = isGood ? (this.speedKn || 0.2 * (1 + Math.sin(now / 7000))).toFixed(1) : '0.0';
    return [gga, `GPRMC,${clock},A,${place},${speed},180.0,${day}${month}${year},,,A`].map(wrapNmeaSentence);
  }

  async pass(ms: number) {
    const until = this.now() + ms;
    while (this.now() < until)
      await new Promise((resolve) => setTimeout(resolve, (until - this.now()) / this.clock.rate + 1));
  }

  /** Everybody's clock but the page's timers. */
  async sleepAnHour() {
    this.clock = { ...this.clock, shownMs: this.clock.shownMs + HOUR_MS };
    this.movedAt += HOUR_MS;
    this.boat.leapAnHour();
    await this.page.evaluate((ms) => Object(globalThis).sleep(ms), HOUR_MS);
  }

  /** What has sounded since, each with the strips that stood there. */
  sounds = async (since = 0) =>
    (await this.page.evaluate(() => Object(globalThis).sounds as { at: number; strips: string }[])).filter(
      ({ at }) => at >= since,
    );

  /** Seconds until a sound. */
  async soundsWithin(ms: number, what: RegExp) {
    const since = this.now();
    while (this.now() < since + ms) {
      const [sound] = (await this.sounds(since)).filter(({ strips }) => what.test(strips));
      if (sound) return (sound.at - since) / 1000;
      await this.pass(1000);
    }
    throw new Error(`No sound of ${what} within ${ms / 1000} s, but ${JSON.stringify(await this.sounds())}`);
  }
}

/** Notes when a sound begins, and what the window says then. */
function noteSounds() {
  const sounds: { at: number; strips: string }[] = [];
  Object.assign(globalThis, { sounds });
  const { start } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (...when) {
    const strips = [...document.querySelectorAll('[role=alert]')]
      .map((strip) => strip.textContent)
      .join(' | ');
    sounds.push({ at: Date.now(), strips });
    start.apply(this, when);
  };
}

async function setOut(page: Page, { rate, at, stored = {} }: { rate: number; at: Place; stored?: object }) {
  const clock: QuickClock = { realMs: Date.now(), shownMs: Date.now(), rate };
  const boat = await launchBoat({ clock });
  await page.addInitScript(quicken, clock);
  await page.addInitScript(noteSounds);
  const passage = new Passage(boat, page, clock, { ...at });
  await openBrivanta(page, {
    stored: {
      'brivanta-signalk-endpoint': boat.address,
      'brivanta-overlays': { showAIS: true, showCPATCPA: true },
      ...stored,
    },
    view: { lat: at.lat, lng: at.lon, zoom: 11 },
  });
  return passage;
}

const OFF_MARSEILLE = { lat: 43.1, lon: 5.3 };

const anHourAsleep = async (night: Passage, page: Page, what: RegExp) => {
  await night.sleepAnHour();
  await expect(page.getByText(what)).toBeVisible();
  console.log(await page.getByText(what).textContent());
};

test('on a night under way each loss of sight wakes the crew, and an hour asleep is told', async ({
  page,
}) => {
  const night = await setOut(page, { rate: 30, at: OFF_MARSEILLE });
  night.speedKn = 6;
  /** Goes along, three miles off. */
  const trader = () => [
    positionSentence({
      mmsi: 211000001,
      lat: night.at.lat,
      lon: night.at.lon + 0.07,
      sog: 6,
      cog: 180,
      hdg: 180,
    }),
  ];
  night.ships = trader;
  await night.pass(5 * MINUTE_MS);
  const seconds: Record<string, number> = {};
  for (const fix of ['repeated', 'empty'] as const) {
    night.fix = fix;
    seconds[fix] = await night.soundsWithin(90_000, /position is unknown/);
    await night.pass(10 * MINUTE_MS - 1000 * seconds[fix]);
    night.fix = 'good';
    await night.pass(3 * MINUTE_MS);
  }
  night.ships = () => [];
  seconds.deaf = await night.soundsWithin(6 * MINUTE_MS, /AIS hears nobody/);
  night.ships = trader;
  await night.pass(3 * MINUTE_MS);
  await night.boat.stop();
  seconds.server = await night.soundsWithin(2 * MINUTE_MS, /position is unknown/);
  await night.boat.restart();
  await night.pass(3 * MINUTE_MS);
  await anHourAsleep(night, page, /^Nobody watched for collisions from/);
  console.log(seconds, (await night.sounds()).length);
});

test('at anchor each loss of the position wakes the crew, and an hour asleep is told', async ({ page }) => {
  const { lat: latitude, lon: longitude } = OFF_MARSEILLE;
  const night = await setOut(page, {
    rate: 30,
    at: OFF_MARSEILLE,
    stored: {
      'brivanta-anchor-alarm': { latitude, longitude, radius: 40, droppedAt: new Date().toISOString() },
    },
  });
  await night.pass(3 * MINUTE_MS);
  const seconds: Record<string, number> = {};
  for (const fix of ['repeated', 'empty'] as const) {
    night.fix = fix;
    seconds[fix] = await night.soundsWithin(90_000, /anchor/i);
    await night.pass(10 * MINUTE_MS - 1000 * seconds[fix]);
    night.fix = 'good';
    await night.pass(2 * MINUTE_MS);
  }
  await night.boat.stop();
  seconds.server = await night.soundsWithin(2 * MINUTE_MS, /anchor/i);
  await night.boat.restart();
  await night.pass(2 * MINUTE_MS);
  await anHourAsleep(night, page, /^Nobody watched the anchor from/);
  console.log(seconds, (await night.sounds()).length);
});

/** Of the sea between the harbours; a whole day takes half an hour. */
const HOURS_AT_SEA = Number(process.env.HOURS_AT_SEA ?? 4);

/** Moored on both sides of a way of 300 m out of a harbour, some without a word of being moored. */
const mooredFrom = (lat: number, lon: number) => (now: number) =>
  Array.from({ length: 30 }, (_, i) =>
    positionSentence({
      mmsi: 227100000 + Math.round(lat * 10) * 100 + i,
      lat: lat - 0.0004 * (i >> 1) + 0.00001 * Math.sin(now / 40_000 + i),
      lon: lon + (i % 2 ? 0.0012 : -0.0012),
      sog: i % 5 ? 0 : 0.1,
      cog: (i * 47) % 360,
      navstatus: i % 3 ? 5 : 15,
    }),
  );

test('a quiet day rings nothing, from the desk to the berth in another harbour', async ({ page }) => {
  test.setTimeout(HOUR_MS);
  const day = await setOut(page, { rate: Number(process.env.RATE ?? 60), at: { lat: 43.2, lon: 5.3 } });
  const told: string[] = [];
  const stage = async (name: string, minutes: number) => {
    const before = day.now();
    await day.pass(minutes * MINUTE_MS);
    const alerts = await page.getByRole('alert').allTextContents();
    const sounds = await day.sounds(before);
    told.push(`${name}: ${day.at.lat.toFixed(3)} ${JSON.stringify(alerts)} ${JSON.stringify(sounds)}`);
    console.log(told.at(-1));
  };
  day.fix = 'off';
  await day.boat.stop();
  await stage('at a desk', 10);
  await day.boat.restart();
  day.fix = 'good';
  const home = mooredFrom(day.at.lat, day.at.lon);
  day.ships = home;
  await stage('in the harbour', 10);
  day.speedKn = 3;
  await stage('out of the harbour', 8);
  day.speedKn = 7;
  await stage('along the coast', 60);
  day.ships = () => [];
  await stage('at sea', 60 * HOURS_AT_SEA);
  day.ships = mooredFrom(day.at.lat - 7 / 60, day.at.lon);
  await stage('towards a harbour', 60);
  day.speedKn = 2;
  await stage('into the harbour', 5);
  day.speedKn = 0;
  await stage('moored', 3);
  day.fix = 'off';
  day.ships = () => [];
  await stage('instruments off', 10);
  await day.boat.stop();
  await stage('server off', 30);
  expect(await day.sounds()).toEqual([]);
});
