import { create } from 'zustand';
import { highlightElement } from './useSpotlight';

/** Elements with a visible name: controls, their labels and headings. */
const NAMED = 'button, label, summary, legend, h2, h3, h4, input, textarea';
/** The assistant itself. Its own controls are ignored, because they have the names of those that it explains. */
const ASSISTANT = '[data-assistant]';
/** Controls that only open something, so the assistant may click them. */
const OPENERS = '[role=tab], button[aria-expanded=false]';

/** A count after a name: "My Routes (2)". */
const COUNT = / \(\d+\)$/;

/** The name of a control: the first line of its label, or its first text. The text after that can be a changing value. */
export function visibleNameOf(control: Element): string {
  const label = control.getAttribute('aria-label') ?? control.getAttribute('placeholder');
  const texts = document.createTreeWalker(control, NodeFilter.SHOW_TEXT);
  const [firstLine = ''] = (label ?? texts.nextNode()?.textContent ?? '').trim().split('\n', 1);
  return firstLine.replace(COUNT, '');
}

/** All visible controls by their name. */
function findVisibleControls(): Map<string, HTMLElement> {
  const controls = [...document.querySelectorAll<HTMLElement>(NAMED)].filter(
    (control) => !control.closest(ASSISTANT) && control.checkVisibility(),
  );
  const openers = controls.filter((control) => control.matches(OPENERS));
  // Of several controls with the same name an opener is preferred, then the first one. A Map keeps the last, so reverse.
  return new Map([...openers, ...controls].reverse().map((control) => [visibleNameOf(control), control]));
}

/** The names of all controls that are visible now. Updated while the assistant is open. */
export const useVisibleControls = create<{ names: ReadonlySet<string> }>()(() => ({ names: new Set() }));

const UPDATE_MS = 500;

/** Keeps `useVisibleControls` up to date, by polling. Returns the clean-up. */
export function watchVisibleControls() {
  const update = () => {
    const names = new Set(findVisibleControls().keys());
    const { names: before } = useVisibleControls.getState();
    if (names.size !== before.size || [...names].some((name) => !before.has(name)))
      useVisibleControls.setState({ names });
  };
  update();
  const timer = setInterval(update, UPDATE_MS);
  return () => clearInterval(timer);
}

/**
 * Draws a ring round the visible control with that name. Clicks it only if that merely opens something. Returns false
 * if there is no such control.
 */
export function pointAt(name: string): boolean {
  const control = findVisibleControls().get(name);
  if (!control) return false;
  if (control.matches(OPENERS)) control.click();
  highlightElement(control);
  return true;
}
