import { join } from 'node:path';
import { FILE_RELAY_PATH } from '../common/fileRelay';
import { readEnvironment } from './environment';
import { relayFile } from './fileRelay';
import { PageManager } from './pageManager';
import { readServices } from './services';

const environment = readEnvironment();
const services = await readServices(environment.servicesFile);
const page = new PageManager({
  port: environment.pagePort,
  folder: environment.isDev ? null : join(environment.applicationFolder, 'dist/page'),
  services,
  routes: { [FILE_RELAY_PATH]: relayFile },
});
await page.start();
console.log(`Brivanta is at http://brivanta.localhost:${page.getStatus().port}`);
