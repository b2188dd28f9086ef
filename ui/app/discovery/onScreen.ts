import { create } from 'zustand';
import { highlightElement } from './spotlight';

/** What has a name to be looked for: controls, their labels, and the titles that one scrolls to. */
const NAMED = '[role=tab], [data-head] > button, button, label, summary, legend, h2, h3, h4';
/** The assistant's own answers name all of it, too. */
const ANSWERS = '[role=log]';
/** What only opens, and can be pressed for the sailor. */
const OPENS = '[role=tab], [data-head] > [aria-expanded=false]';

/** What is read out, or stands first on it: a head's figure follows its name. */
export function nameOnIt(control: Element): string {
  const texts = document.createTreeWalker(control, NodeFilter.SHOW_TEXT);
  return control.getAttribute('aria-label') ?? texts.nextNode()?.textContent?.trim() ?? '';
}

function controlsOnScreen(): Map<string, HTMLElement> {
  const controls = [...document.querySelectorAll<HTMLElement>(NAMED)].filter(
    (control) => !control.closest(ANSWERS) && control.checkVisibility(),
  );
  const opening = controls.filter((control) => control.matches(OPENS));
  // Of several with one name the first stays, and one that opens something before all others.
  return new Map([...opening, ...controls].reverse().map((control) => [nameOnIt(control), control]));
}

/** The names of what can be pointed at now. */
export const useOnScreen = create<{ names: ReadonlySet<string> }>()(() => ({ names: new Set() }));

const LOOK_MS = 1000;

/** Looks again and again: a press on what was pointed at brings up the next. Returns the end of it. */
export function lookAtScreen() {
  const look = () => {
    const names = new Set(controlsOnScreen().keys());
    const { names: before } = useOnScreen.getState();
    if (names.size !== before.size || [...names].some((name) => !before.has(name))) useOnScreen.setState({ names });
  };
  look();
  const timer = setInterval(look, LOOK_MS);
  return () => clearInterval(timer);
}

/** Draws a ring round the control of that name. A tab or a folded panel opens; anything else is the sailor's to press. */
export function pointAt(name: string) {
  const control = controlsOnScreen().get(name);
  if (!control) return;
  if (control.matches(OPENS)) control.click();
  highlightElement(control);
}
