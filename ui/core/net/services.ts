import type { Service, ServiceId, Services } from '../../../common/services';
import { withOverrides } from '../../../common/services';
import shipped from '../../../config/services.json';
import { defineTexts } from '../i18n/texts';
import { reportProblem } from '../store/problems';

export const services = defineTexts({
  unreadable: [
    'services.json could not be read, the shipped service addresses are used: {{reason}}',
    'services.json est illisible, les adresses fournies avec le programme sont utilisées : {{reason}}',
  ],
});

let known: Services = shipped;

/** Lays the `services.json` of the page's own folder over the shipped one. Call it once, before anything is asked. */
export async function loadServices(): Promise<void> {
  const answer = await fetch('services.json', { cache: 'no-cache' }).catch(() => null);
  // A web server without the file answers 404, or the page itself.
  if (!answer?.ok || !answer.headers.get('content-type')?.includes('json')) return;
  try {
    known = withOverrides(shipped, await answer.json());
  } catch (error) {
    reportProblem({
      id: 'services.json',
      text: services.unreadable,
      values: { reason: (error as Error).message },
    });
  }
}

/** The address of an outside service and what its terms allow. */
export const service = (id: ServiceId): Service => known[id];
