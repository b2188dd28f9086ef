import { join } from 'node:path';
import type { Services } from '../common/services';
import { PageManager } from '../host/pageManager';
import { type StandInServer, startStandins } from '../tools/standins/server';

export interface WebApplication {
  address: string;
  standins: StandInServer;
  /** Nothing answers any more: neither the page's server nor any outside service. */
  stop(): Promise<void>;
}

/** The built page without the desktop program around it, with the stand-ins as its services. */
export async function serveWebApplication(): Promise<WebApplication> {
  const standins = await startStandins();
  const page = new PageManager({
    port: 0,
    folder: join(import.meta.dirname, '../dist/page'),
    services: standins.services as Services,
  });
  await page.start();
  return {
    address: `http://127.0.0.1:${page.getStatus().port}`,
    standins,
    async stop() {
      await Promise.all([standins.close(), page.stop()]);
    },
  };
}
