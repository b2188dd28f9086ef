import { findFeatures } from '../app/foundFeatures';
import { savedCopy } from '../core/store/savedCopy';
import { openSmallStore } from '../core/store/smallStore';

// Opens the store of settings first, because the program's modules read it while they load.
openSmallStore(savedCopy())
  .then(findFeatures)
  .then(() => import('../app/start'))
  .then(({ start }) => start())
  .catch(showStartFailure);

/** Shows the error in plain HTML: the program's own views aren't loaded yet, or are what has failed. */
function showStartFailure(error: unknown) {
  const text = document.createElement('pre');
  text.style.cssText = 'margin: 2rem; color: #e8eef7; font: 16px sans-serif; white-space: pre-wrap';
  const french = navigator.language.startsWith('fr');
  text.textContent = `${french ? 'Brivanta n’a pas pu démarrer. Rechargez la fenêtre (Ctrl+R).' : 'Brivanta could not start. Load the window again (Ctrl+R).'}\n\n${error}`;
  document.body.replaceChildren(text);
  throw error; // so that it is also in the host's log
}
