import { join } from 'node:path';
import { readEnvironment } from './environment';
import { PageManager } from './pageManager';
import { readServices } from './services';

const environment = readEnvironment();
const services = await readServices(environment.servicesFile);
const page = new PageManager({
  port: environment.pagePort,
  folder: environment.isDev ? null : join(environment.applicationFolder, 'dist/page'),
  services,
});
await page.start();
console.log(`Brivanta is at http://brivanta.localhost:${page.getStatus().port}`);
