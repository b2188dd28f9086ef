import { reportProblem } from '../store/problems';
import { update as texts } from './texts';

/**
 * Called when a program file could not be loaded. After an update the web server no longer has the files of the page that is
 * open: then the sailor is offered to reload it. It isn't reloaded by itself, because a watch may be on.
 */
export async function offerUpdate(): Promise<void> {
  const ownFile = document.querySelector('script[type="module"][src]')?.getAttribute('src');
  if (!ownFile) return;
  const response = await fetch(location.pathname, { cache: 'reload' }).catch(() => null);
  const page = response?.ok ? await response.text() : '';
  const isOurs = page.includes('id="root"'); // and not the login page of a Wi-Fi network
  if (!isOurs || page.includes(ownFile)) return;
  reportProblem({
    id: 'updated',
    text: texts.updated,
    action: { label: texts.reload, run: () => location.reload() },
  });
}
