/**
 * A button that a key has pressed often goes with what it did, and the keyboard would begin again at the window's upper
 * left. It goes on at what the button stood in; not at another button, which a second Enter would press.
 */
function onClick({ detail, target }: MouseEvent) {
  const isKey = detail === 0;
  if (!isKey || target !== document.activeElement || !(target instanceof HTMLElement)) return;
  const around: HTMLElement[] = [];
  for (let part = target.parentElement; part; part = part.parentElement) around.push(part);
  const goOn = () => {
    if (target.isConnected || document.activeElement !== document.body) return;
    const left = around.find((part) => part.isConnected && part.checkVisibility());
    if (!left || left === document.body) return;
    if (!left.hasAttribute('tabindex')) left.tabIndex = -1;
    left.focus({ preventScroll: true });
  };
  requestAnimationFrame(() => requestAnimationFrame(goOn)); // once it is drawn
}

/** Returns the clean-up. */
export function keepKeyboardPlace(): () => void {
  addEventListener('click', onClick, true);
  return () => removeEventListener('click', onClick, true);
}
