import { type ReactNode, useEffect } from 'react';
import { createPortal } from 'react-dom';
import { contentLanguage } from '../i18n/language';
import { textsIn } from '../i18n/texts';
import './printed.css';
import { printing } from './kitTexts';
import { confirmed } from './questions';

interface PrintedDocumentProps {
  /** Stands at the head of each page. */
  runningHead: string;
  isLandscape?: boolean;
  /** The sailor has printed, or has changed their mind. */
  onDone: () => void;
  children: ReactNode;
}

/** A text in a style sheet, whatever is in it. */
const cssText = (text: string) =>
  `"${text.replace(/["\\<\p{Cc}]/gu, (character) => `\\${character.charCodeAt(0).toString(16)} `)}"`;

/**
 * Opens the print dialog with this document alone: black on white, with numbered pages. It never shows on the screen.
 * The dialog blocks the whole page, alarms included, so the sailor is told first.
 */
export function PrintedDocument({ runningHead, isLandscape, onDone, children }: PrintedDocumentProps) {
  useEffect(() => {
    addEventListener('afterprint', onDone);
    let isOpen = true;
    async function openDialog() {
      const t = textsIn(contentLanguage());
      const isWanted = await confirmed({
        title: t(printing.title),
        body: t(printing.standsStill),
        action: t(printing.print),
      });
      await document.fonts.ready; // its type may have to be loaded first
      if (!isOpen) return;
      if (isWanted) print();
      else onDone();
    }
    void openDialog();
    return () => {
      isOpen = false;
      removeEventListener('afterprint', onDone);
    };
  }, [onDone]);
  return createPortal(
    <article className="printed">
      <style>{`@page {
        size: A4 ${isLandscape ? 'landscape' : 'portrait'};
        margin: 16mm 10mm 14mm;
        @top-left { content: ${cssText(runningHead)}; font: 8pt sans-serif; }
        @bottom-right { content: counter(page) " / " counter(pages); font: 8pt sans-serif; }
      }`}</style>
      {children}
    </article>,
    document.body,
  );
}
