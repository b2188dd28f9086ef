/** What was typed since a field was asked for that isn't there yet. */
let typed = { text: '', isEntered: false };
let giveUp: ReturnType<typeof setTimeout> | undefined;

/** After that no field will come, and the keys are for whatever stands in its place. */
const PATIENCE_MS = 4000;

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

/** Collects the keys until the field calls `takeTyped`. */
export function collectTyped(): void {
  takeTyped();
  addEventListener('keydown', onKeyDown, true);
  giveUp = setTimeout(stop, PATIENCE_MS);
}

/** From now on the keys go where they are pressed. */
export function takeTyped(): typeof typed {
  stop();
  clearTimeout(giveUp);
  const taken = typed;
  typed = { text: '', isEntered: false };
  return taken;
}
