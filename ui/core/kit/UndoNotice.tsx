/*
 * Shows the notice held in the deletions store and offers the undo by button and by keyboard. An
 * offered notice has the button; any other state only reports the outcome. Each notice is cleared
 * from the store after `SHOWN_MS`.
 */
import { Button } from '@mantine/core';
import { Undo2 } from 'lucide-react';
import { useEffect } from 'react';
import { useText } from '../i18n/texts';
import { Notice } from './signals';
import { undo as texts } from './texts';
import { undoLast, useDeletions } from './undo';

const SHOWN_MS = 10_000;

/** Whether the element is a text field, in which Ctrl+Z undoes the typing. */
export const isTextField = (element: EventTarget | null) =>
  element instanceof Element &&
  element.matches('textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=range])');

function onKeyDown(event: KeyboardEvent) {
  // Lower case, because Caps Lock makes the key "Z". With Shift the shortcut is left alone.
  const isUndo = (event.ctrlKey || event.metaKey) && !event.shiftKey && event.key.toLowerCase() === 'z';
  // The order matters: in a text field `undoLast` isn't called, and the browser's own undo is
  // suppressed only if `undoLast` reports success.
  if (isUndo && !isTextField(event.target) && undoLast()) event.preventDefault();
}

/** A notice of what was just deleted, with a button that restores it. Ctrl+Z does the same. Rendered once, by the shell. */
export function UndoNotice() {
  const t = useText();
  const notice = useDeletions((s) => s.notice);
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
  // A new notice cancels the timer of the one before: if it replaces that one after 8 s, it still
  // gets its full 10 s.
  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(() => useDeletions.setState({ notice: null }), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [notice]);
  if (!notice) return null;
  if (notice.state !== 'offered') {
    const isUndone = notice.state === 'undone';
    return (
      <Notice strip signal={isUndone ? 'good' : 'warn'}>
        {t(isUndone ? texts.undone : texts.refused, { text: notice.text })}
      </Notice>
    );
  }
  return (
    <Notice
      strip
      signal="info"
      action={
        <Button size="compact-sm" leftSection={<Undo2 size={14} aria-hidden />} onClick={undoLast}>
          {t(notice.undoLabel ?? texts.undo)}
        </Button>
      }
    >
      {t(notice.text)}
    </Notice>
  );
}
