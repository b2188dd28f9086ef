/**
 * Restores the focus when a button that was pressed by key disappears: without that, Tab would start at the window's
 * upper left again. The focus goes to the nearest container that is left, not to another button, which a second Enter
 * would press.
 */
function onClick({ detail, target }: MouseEvent) {
  const isKey = detail === 0;
  if (!isKey || target !== document.activeElement || !(target instanceof HTMLElement)) return;
  const ancestors: HTMLElement[] = [];
  for (let parent = target.parentElement; parent; parent = parent.parentElement) ancestors.push(parent);
  const restoreFocus = () => {
    const { activeElement } = document; // a hidden button keeps the focus until the next frame
    if (target.checkVisibility() || (activeElement !== document.body && activeElement !== target)) return;
    const container = ancestors.find((ancestor) => ancestor.isConnected && ancestor.checkVisibility());
    if (!container || container === document.body) return;
    if (!container.hasAttribute('tabindex')) container.tabIndex = -1;
    container.focus({ preventScroll: true });
  };
  requestAnimationFrame(() => requestAnimationFrame(restoreFocus)); // after the change is drawn
}

/** Keeps the keyboard focus where it was when a pressed button disappears. Returns the clean-up. */
export function keepKeyboardPlace(): () => void {
  addEventListener('click', onClick, true);
  return () => removeEventListener('click', onClick, true);
}
