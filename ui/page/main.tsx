import { findFeatures } from '../app/foundFeatures';
import { savedCopy } from '../core/store/savedCopy';
import { openSmallStore } from '../core/store/smallStore';

// What the program consists of reads the store as soon as it is loaded.
openSmallStore(savedCopy())
  .then(findFeatures)
  .then(() => import('../app/start'))
  .then(({ start }) => start())
  .catch(sayThatItFailed);

/** Nothing is drawn yet, and what draws may be what failed. */
function sayThatItFailed(error: unknown) {
  const text = document.createElement('pre');
  text.style.cssText = 'margin: 2rem; color: #e8eef7; font: 16px sans-serif; white-space: pre-wrap';
  const french = navigator.language.startsWith('fr');
  text.textContent = `${french ? 'Brivanta n’a pas pu démarrer. Rechargez la fenêtre (Ctrl+R).' : 'Brivanta could not start. Load the window again (Ctrl+R).'}\n\n${error}`;
  document.body.replaceChildren(text);
  throw error; // the host's log has it too
}
