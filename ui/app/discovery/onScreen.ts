import { create } from 'zustand';
import { highlightElement } from './spotlight';

/** What has a name to be looked for: controls, their labels, and the titles that one scrolls to. */
const NAMED = 'button, label, summary, legend, h2, h3, h4, input, textarea';
/** The assistant's answers name all of it too, and its buttons are called like others. */
const ASSISTANT = '[data-assistant]';
/** What only opens, and can be pressed for the sailor. */
const OPENS = '[role=tab], button[aria-expanded=false]';

/** "My Routes (2)" */
const COUNT = / \(\d+\)$/;

/** The first line of what is read out, or what stands first on it: a head's figure follows its name. */
export function nameOnIt(control: Element): string {
  const readOut = control.getAttribute('aria-label') ?? control.getAttribute('placeholder');
  const texts = document.createTreeWalker(control, NodeFilter.SHOW_TEXT);
  const [firstLine = ''] = (readOut ?? texts.nextNode()?.textContent ?? '').trim().split('\n', 1);
  return firstLine.replace(COUNT, '');
}

function controlsOnScreen(): Map<string, HTMLElement> {
  const controls = [...document.querySelectorAll<HTMLElement>(NAMED)].filter(
    (control) => !control.closest(ASSISTANT) && control.checkVisibility(),
  );
  const opening = controls.filter((control) => control.matches(OPENS));
  // Of several with one name the first stays, and one that opens something before all others.
  return new Map([...opening, ...controls].reverse().map((control) => [nameOnIt(control), control]));
}

/** The names of what can be pointed at now. */
export const useOnScreen = create<{ names: ReadonlySet<string> }>()(() => ({ names: new Set() }));

const LOOK_MS = 500;

/** Looks again and again: a press on what was pointed at brings up the next. Returns the end of it. */
export function lookAtScreen() {
  const look = () => {
    const names = new Set(controlsOnScreen().keys());
    const { names: before } = useOnScreen.getState();
    if (names.size !== before.size || [...names].some((name) => !before.has(name)))
      useOnScreen.setState({ names });
  };
  look();
  const timer = setInterval(look, LOOK_MS);
  return () => clearInterval(timer);
}

/**
 * Draws a ring round the control of that name, if it is on the screen. A tab or what is folded opens; anything else is the
 * sailor's to press.
 */
export function pointAt(name: string): boolean {
  const control = controlsOnScreen().get(name);
  if (!control) return false;
  if (control.matches(OPENS)) control.click();
  highlightElement(control);
  return true;
}
