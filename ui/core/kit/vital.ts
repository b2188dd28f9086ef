/**
 * Attributes of controls that save lives, such as the MOB button and alarms: they lie above every dialog, respond at once to a
 * press, and can be reached with Tab even from a dialog.
 */
export const vital = { 'data-vital': true };

const FOCUSABLE = 'button, input, select, textarea, a[href], [tabindex]';

/** The elements at which Tab stops inside a part of the page, the part itself included. */
const tabStopsIn = (part: HTMLElement) =>
  [part, ...part.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (element) =>
      element.matches(FOCUSABLE) &&
      element.tabIndex >= 0 &&
      !element.matches(':disabled') &&
      element.checkVisibility(),
  );

/** Extends the focus trap of a modal dialog: Tab also passes through the vital elements outside of it. */
function onKeyDown(event: KeyboardEvent) {
  const dialog = [...document.querySelectorAll<HTMLElement>('[role=dialog][aria-modal=true]')].at(-1);
  if (event.key !== 'Tab' || !dialog) return;
  const stops = [dialog, ...document.querySelectorAll<HTMLElement>('[data-vital]')].flatMap(tabStopsIn);
  const current = document.activeElement as HTMLElement;
  const next = stops.at((stops.indexOf(current) + (event.shiftKey ? -1 : 1)) % stops.length);
  if (!next || !stops.includes(current) || (dialog.contains(current) && dialog.contains(next))) return;
  event.preventDefault();
  next.focus();
}

/** Lets Tab reach vital elements from a modal dialog. Returns the clean-up. */
export function keepVitalInReach(): () => void {
  addEventListener('keydown', onKeyDown, true);
  return () => removeEventListener('keydown', onKeyDown, true);
}
