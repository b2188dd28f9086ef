import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { type Desktop, makeHome, startDesktop } from '../../test/desktop';
import type { Figure } from '../bench';
import { sailing, startBoatStream } from '../boatStream';
import { sum } from '../pageBenchmarks';
import { browserUse, processUse } from '../processes';
import { startStandins } from '../standins/server';

/** Waiting time after the start: page and host then still look for updates, climate files and the like. */
const SETTLES_MS = 40_000;
const WATCHED_MS = 20_000;

const ANCHOR = { latitude: 43.2, longitude: 5.3 };

/** Instrument values of a boat that swings at anchor with a nearly empty battery. */
const atAnchor = (seconds: number) => ({
  ...sailing({ lat: ANCHOR.latitude + 5e-5 * Math.sin(seconds / 10), lng: ANCHOR.longitude }, seconds),
  'navigation.speedOverGround': 0.1,
  'electrical.batteries.0.voltage': 11.9,
  'electrical.batteries.0.capacity.stateOfCharge': 0.15,
});

const anchored = {
  'brivanta-instruments-visible': 'true',
  'brivanta-anchor-alarm': JSON.stringify({ ...ANCHOR, radius: 50, droppedAt: new Date().toISOString() }),
  'brivanta-map-view': `{"lat":${ANCHOR.latitude},"lng":${ANCHOR.longitude},"zoom":16}`,
};
const inMotion = {
  'brivanta-overlays': '{"showForecast":true,"showWindRoses":false}',
  'brivanta-wind-styles': '["particles"]',
  'brivanta-map-view': '{"lat":45,"lng":-35,"zoom":4}',
};
const night = { 'brivanta-night-mode': 'true' };

interface State {
  /** Entries of `localStorage` that the program starts with. */
  stored: Record<string, string>;
  /** Percent of a processor core. */
  atMost: number;
  hasBoat?: boolean;
}

const STATES: Record<string, State> = {
  'at rest': { stored: {}, atMost: 1 },
  'anchor watch, battery low': { stored: anchored, hasBoat: true, atMost: 10 },
  'anchor watch, battery low, night': { stored: { ...anchored, ...night }, hasBoat: true, atMost: 14 },
  'forecast in motion': { stored: inMotion, atMost: 20 },
  'forecast in motion, night': { stored: { ...inMotion, ...night }, atMost: 45 },
};

/** CPU time of the whole program, host and browser. */
async function workedS({ page, host }: Desktop): Promise<number> {
  const browser = page.context().browser();
  if (!browser || !host.process.pid) throw new Error('The program has ended');
  const uses = [...Object.values(await browserUse(browser)), await processUse(host.process.pid)];
  return sum(uses.map(({ cpuS }) => cpuS));
}

/** CPU load of the idle program in percent of a core, with `stored` in `localStorage`. */
async function shareOfACore(stored: Record<string, string>, services: unknown): Promise<number> {
  const home = await makeHome();
  const servicesFile = join(home.folder, 'services.json');
  await writeFile(servicesFile, JSON.stringify(services));
  const program = await startDesktop({ home, env: { BRIVANTA_SERVICES: servicesFile }, stored });
  const { page, quit } = program;
  try {
    await page.getByRole('button', { name: 'Hide sidebar' }).click(); // all instruments have room then
    await pause(SETTLES_MS);
    const startMs = performance.now();
    const workedBeforeS = await workedS(program);
    await pause(WATCHED_MS);
    return (100_000 * ((await workedS(program)) - workedBeforeS)) / (performance.now() - startMs);
  } finally {
    await quit();
    await rm(home.folder, { recursive: true, force: true, maxRetries: 5 });
  }
}

/** CPU load of the idle program, which drains the boat's batteries. */
export async function states(): Promise<Figure[]> {
  const standins = await startStandins();
  const boat = await startBoatStream(atAnchor);
  const aboard = { 'brivanta-signalk-endpoint': `http://127.0.0.1:${boat.port}` };
  const figures: Figure[] = [];
  try {
    for (const [state, { stored, hasBoat, atMost }] of Object.entries(STATES)) {
      const measured = await shareOfACore({ ...(hasBoat && aboard), ...stored }, standins.services);
      figures.push({ label: state, measured, atMost, unit: '% of a core' });
    }
    return figures;
  } finally {
    boat.close();
    await standins.close();
  }
}
