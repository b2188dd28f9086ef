/** What the first press of a double click was on. */
let first: { button: Element | null; name: string | null } = { button: null, name: null };

/** The second press is meant for the same: a button that has taken its place meanwhile would undo what the first one did. */
function onClick(event: MouseEvent) {
  const button = event.target instanceof Element ? event.target.closest('button') : null;
  const name = button && (button.ariaLabel ?? button.textContent);
  if (event.detail <= 1) first = { button, name };
  else if (button !== first.button && name !== first.name) event.stopImmediatePropagation();
}

/** Until the answer is called. */
export function heedDoubleClicks(): () => void {
  const events = ['click', 'dblclick'] as const;
  for (const event of events) addEventListener(event, onClick, true);
  return () => {
    for (const event of events) removeEventListener(event, onClick, true);
  };
}
