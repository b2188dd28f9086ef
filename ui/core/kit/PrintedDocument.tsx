import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { createPortal } from 'react-dom';
import { contentLanguage } from '../i18n/language';
import { textsIn } from '../i18n/texts';
import { desktopBridge } from '../net/desktopBridge';
import { reportProblem } from '../store/problems';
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

/** True when the desktop program has made a PDF of the document, and the sailor sees it or knows where it lies. */
async function printedByHost(title: string): Promise<boolean> {
  const made = await desktopBridge()
    ?.printToPdf(title)
    .catch((error: Error) => console.error(`No PDF: ${error.message}`));
  if (made && !made.isOpened) {
    reportProblem({ id: 'printed', text: printing.pdfMade, values: { path: made.path } });
  }
  return Boolean(made);
}

function mayPageStandStill(): Promise<boolean> {
  const t = textsIn(contentLanguage());
  return confirmed({
    title: t(printing.title),
    body: t(printing.standsStill),
    action: t(printing.print),
  });
}

/**
 * Prints this document alone: black on white, with numbered pages. It never shows on the screen. The desktop program opens
 * it as a PDF. A browser's print dialog blocks the whole page, alarms included, so there the sailor is told first.
 */
export function PrintedDocument({ runningHead, isLandscape, onDone, children }: PrintedDocumentProps) {
  const printIt = useEffectEvent(async (signal: AbortSignal) => {
    await document.fonts.ready; // its type may have to be loaded first
    if (signal.aborted) return;
    if ((await printedByHost(runningHead)) || !(await mayPageStandStill())) onDone();
    else if (!signal.aborted) {
      addEventListener('afterprint', onDone, { signal });
      print();
    }
  });
  useEffect(() => {
    const closed = new AbortController();
    void printIt(closed.signal);
    return () => closed.abort();
  }, []);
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
