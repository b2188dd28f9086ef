import { Button } from '@mantine/core';
import { Undo2 } from 'lucide-react';
import { useEffect } from 'react';
import { useText } from '../i18n/texts';
import { Notice } from './signals';
import { undo as texts } from './texts';
import { undoLast, useDeletions } from './undo';

const SHOWN_MS = 10_000;

/** In a text field Ctrl+Z takes back the typing, as everywhere. */
export const isTextField = (element: EventTarget | null) =>
  element instanceof Element &&
  element.matches('textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=range])');

function onKeyDown(event: KeyboardEvent) {
  const isUndo = (event.ctrlKey || event.metaKey) && !event.shiftKey && event.key.toLowerCase() === 'z';
  if (isUndo && !isTextField(event.target) && undoLast()) event.preventDefault();
}

/** Says what was just deleted, and brings it back. Stands once in the window. */
export function UndoNotice() {
  const t = useText();
  const told = useDeletions((s) => s.told);
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
  useEffect(() => {
    if (!told) return;
    const timer = setTimeout(() => useDeletions.setState({ told: null }), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [told]);
  if (!told) return null;
  if (told.state !== 'offered') {
    const isBack = told.state === 'undone';
    return (
      <Notice strip signal={isBack ? 'good' : 'warn'}>
        {t(isBack ? texts.undone : texts.refused, { text: told.text })}
      </Notice>
    );
  }
  return (
    <Notice
      strip
      signal="info"
      action={
        <Button size="compact-sm" leftSection={<Undo2 size={14} aria-hidden />} onClick={undoLast}>
          {t(texts.undo)}
        </Button>
      }
    >
      {t(told.text)}
    </Notice>
  );
}
