import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { type Home, makeHome, startDesktop } from '../../test/desktop';
import type { Figure } from '../bench';
import { sailing, startBoatStream } from '../boatStream';
import { browserUse, processUse } from '../processes';
import { startStandins } from '../standins/server';

/** A start still has much to do. */
const SETTLES_MS = 15_000;
const WATCHED_MS = 20_000;

const ANCHOR = { latitude: 43.2, longitude: 5.3 };

/** A boat that swings at anchor, its battery nearly flat. */
const atAnchor = (seconds: number) => ({
  ...sailing({ lat: ANCHOR.latitude + 5e-5 * Math.sin(seconds / 10), lng: ANCHOR.longitude }, seconds),
  'navigation.speedOverGround': 0.1,
  'electrical.batteries.0.voltage': 11.9,
  'electrical.batteries.0.capacity.stateOfCharge': 0.15,
});

const anchored = {
  'brivanta-instruments-visible': true,
  'brivanta-anchor-alarm': { ...ANCHOR, radius: 50, droppedAt: new Date().toISOString() },
  'brivanta-map-view': { lat: ANCHOR.latitude, lng: ANCHOR.longitude, zoom: 16 },
};
const inMotion = {
  'brivanta-overlays': { showForecast: true, showWindRoses: false },
  'brivanta-wind-styles': ['particles'],
  'brivanta-map-view': { lat: 45, lng: -35, zoom: 4 },
};
const night = { 'brivanta-night-mode': true };

/** What is stored of a sailor who leaves the program so for hours, and the share of a processor core that it may take. */
const STATES: Record<string, { stored: Record<string, unknown>; atMost: number }> = {
  'at rest': { stored: {}, atMost: 1 },
  'anchor watch, battery low': { stored: anchored, atMost: 6 },
  'anchor watch, battery low, night': { stored: { ...anchored, ...night }, atMost: 12 },
  'forecast in motion': { stored: inMotion, atMost: 20 },
  'forecast in motion, night': { stored: { ...inMotion, ...night }, atMost: 45 },
};

/** The processor time of the whole program, host and browser, in the state that follows from what is `stored`. */
async function shareOfACore(home: Home, stored: Record<string, unknown>): Promise<number> {
  const env = { BRIVANTA_SERVICES: join(home.folder, 'services.json') };
  const { page, host, quit } = await startDesktop({ home, env });
  try {
    await page.addInitScript(
      (entries) => {
        for (const [key, text] of entries) localStorage.setItem(key, text);
      },
      Object.entries(stored).map(([key, value]): [string, string] => [
        key,
        typeof value === 'string' ? value : JSON.stringify(value),
      ]),
    );
    await page.reload();
    await page.getByRole('button', { name: 'Hide sidebar' }).click(); // all instruments have room then
    await pause(SETTLES_MS);
    if (process.env.SHOT)
      await page.screenshot({ path: `/tmp/g6-state-${process.env.SHOT}-${Date.now()}.png` });
    const browser = page.context().browser();
    if (!browser || !host.process.pid) throw new Error('The program has ended');
    const { pid } = host.process;
    const workedS = async () => {
      const { page, graphics, rest } = await browserUse(browser);
      if (process.env.SHOT) console.log(page.cpuS, graphics.cpuS, rest.cpuS, (await processUse(pid)).cpuS);
      return page.cpuS + graphics.cpuS + rest.cpuS + (await processUse(pid)).cpuS;
    };
    const [before, from] = [await workedS(), performance.now()];
    await pause(WATCHED_MS);
    return (100_000 * ((await workedS()) - before)) / (performance.now() - from);
  } finally {
    await quit();
  }
}

/** What costs current while nobody touches the program. */
export async function states(): Promise<Figure[]> {
  const standins = await startStandins();
  const boat = await startBoatStream(atAnchor);
  const figures: Figure[] = [];
  try {
    for (const [what, { stored, atMost }] of Object.entries(STATES)) {
      const home = await makeHome();
      await writeFile(join(home.folder, 'services.json'), JSON.stringify(standins.services));
      const measured = await shareOfACore(home, {
        'brivanta-onboarded': true,
        ...('brivanta-anchor-alarm' in stored && {
          'brivanta-signalk-endpoint': `http://127.0.0.1:${boat.port}`,
        }),
        ...stored,
      });
      figures.push({ what, measured, atMost, unit: '% of a core' });
      await rm(home.folder, { recursive: true, force: true, maxRetries: 5 });
    }
    return figures;
  } finally {
    boat.close();
    await standins.close();
  }
}
