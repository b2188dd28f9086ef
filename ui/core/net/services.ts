import type { Service, ServiceId, Services } from '../../../common/services';
import { withOverrides } from '../../../common/services';
import shipped from '../../../config/services.json';
import { defineTexts } from '../i18n/texts';
import { reportProblem } from '../store/problems';

export const serviceTexts = defineTexts({
  unreadable: [
    'services.json could not be read, so the built-in service addresses are used: {{reason}}',
    'services.json est illisible, les adresses fournies avec le programme sont utilisées : {{reason}}',
  ],
});

/** The configuration in use, one for the whole program. */
let configured: Services = shipped;

/** Merges the installation's `services.json` over the shipped one. Called once, before the first request. */
export async function loadServices(): Promise<void> {
  const response = await fetch('services.json', { cache: 'no-cache' }).catch(() => null);
  // A web server without the file responds with status 404, or with the page itself.
  if (!response?.ok || !response.headers.get('content-type')?.includes('json')) return;
  try {
    configured = withOverrides(shipped, await response.json());
  } catch (error) {
    reportProblem({
      id: 'services.json',
      text: serviceTexts.unreadable,
      values: { reason: (error as Error).message },
    });
  }
}

/** The address of an outside service and what its terms allow. */
export const service = (id: ServiceId): Service => configured[id];
