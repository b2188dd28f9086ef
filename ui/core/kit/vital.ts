/**
 * Marks what saves lives: it lies above every dialog, and responds to a press at once. The keyboard reaches it, too.
 */
export const vital = { 'data-vital': true };

const STOPS = 'button, input, select, textarea, a[href], [tabindex]';

/** Whatever the Tab key stops at there, the part itself included. */
const stopsIn = (part: HTMLElement) =>
  [part, ...part.querySelectorAll<HTMLElement>(STOPS)].filter(
    (stop) =>
      stop.matches(STOPS) && stop.tabIndex >= 0 && !stop.matches(':disabled') && stop.checkVisibility(),
  );

/** A dialog keeps the Tab key to itself: on its round it passes here as well. */
function onKeyDown(event: KeyboardEvent) {
  const dialog = [...document.querySelectorAll<HTMLElement>('[role=dialog][aria-modal=true]')].at(-1);
  if (event.key !== 'Tab' || !dialog) return;
  const stops = [dialog, ...document.querySelectorAll<HTMLElement>('[data-vital]')].flatMap(stopsIn);
  const from = document.activeElement as HTMLElement;
  const next = stops.at((stops.indexOf(from) + (event.shiftKey ? -1 : 1)) % stops.length);
  if (!next || !stops.includes(from) || (dialog.contains(from) && dialog.contains(next))) return;
  event.preventDefault();
  next.focus();
}

/** Returns the clean-up. */
export function keepVitalInReach(): () => void {
  addEventListener('keydown', onKeyDown, true);
  return () => removeEventListener('keydown', onKeyDown, true);
}
