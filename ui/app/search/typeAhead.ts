/** What was typed since the search was asked for, while its field isn't there yet. */
let typed = { text: '', isEntered: false };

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

/** Collects the keys until `takeTyped` is called: by the field, or because none will come. */
export function collectTyped(): void {
  addEventListener('keydown', onKeyDown, true);
}

export function takeTyped(): typeof typed {
  removeEventListener('keydown', onKeyDown, true);
  const taken = typed;
  typed = { text: '', isEntered: false };
  return taken;
}
