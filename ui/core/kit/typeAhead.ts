/**
 * Buffers what is typed while a text field, such as that of the search, is still loading. `collectTyped` starts it, and the
 * field calls `takeTyped` when it has the focus. One buffer for the window, which has one keyboard.
 */

/** `isEntered`: Enter was pressed last. */
let typed = { text: '', isEntered: false };
let timeout: ReturnType<typeof setTimeout> | undefined;

/** After this time the field has failed to load, and keys work as usual again. */
const TIMEOUT_MS = 4000;

function onKeyDown(event: KeyboardEvent) {
  const { key, ctrlKey, metaKey, altKey } = event;
  if ((ctrlKey || metaKey || altKey) && !event.getModifierState('AltGraph')) return;
  if (key === 'Enter') typed.isEntered = true;
  else if (key === 'Backspace') typed = { text: typed.text.slice(0, -1), isEntered: false };
  else if (key.length === 1) typed = { text: typed.text + key, isEntered: false };
  else return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

const stop = () => removeEventListener('keydown', onKeyDown, true);

/** Buffers what is typed from now on instead of passing it to the page. */
export function collectTyped(): void {
  takeTyped();
  addEventListener('keydown', onKeyDown, true);
  timeout = setTimeout(stop, TIMEOUT_MS);
}

/** Ends the buffering and returns what was typed. */
export function takeTyped(): typeof typed {
  stop();
  clearTimeout(timeout);
  const buffered = typed;
  typed = { text: '', isEntered: false };
  return buffered;
}
