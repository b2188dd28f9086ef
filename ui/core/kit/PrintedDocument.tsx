import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { createPortal } from 'react-dom';
import { asyncEffect } from '../asyncEffect';
import { contentLanguage } from '../i18n/language';
import { textsIn } from '../i18n/texts';
import { desktopBridge } from '../net/desktopBridge';
import { reportProblem } from '../store/problems';
import './printed.css';
import { printing } from './kitTexts';
import { confirmed } from './questions';

interface PrintedDocumentProps {
  /** Printed at the top of each page. */
  runningHead: string;
  isLandscape?: boolean;
  /** Called when it was printed or cancelled. */
  onDone: () => void;
  children: ReactNode;
}

/** A CSS string. Escapes every character that could end it. */
const cssText = (text: string) =>
  `"${text.replace(/["\\<\p{Cc}]/gu, (character) => `\\${character.charCodeAt(0).toString(16)} `)}"`;

/**
 * Has the desktop program create and open a PDF. If no program can open it, the user is shown its path. Returns false if there
 * is no PDF.
 */
async function printByHost(title: string): Promise<boolean> {
  const pdf = await desktopBridge()
    ?.printToPdf(title)
    .catch((error: Error) => console.error(`No PDF: ${error.message}`));
  if (pdf && !pdf.isOpened) {
    reportProblem({ id: 'printed', text: printing.pdfMade, values: { path: pdf.path } });
  }
  return Boolean(pdf);
}

/** Asks whether the page may be blocked while the browser's print dialog is open. */
function confirmBlockedPage(): Promise<boolean> {
  const t = textsIn(contentLanguage());
  return confirmed({
    title: t(printing.title),
    body: t(printing.standsStill),
    action: t(printing.print),
  });
}

/**
 * Prints its children when it is mounted: black on white, with numbered pages, and nothing else of the window. It isn't
 * visible on the screen. The desktop program opens it as a PDF. A browser's print dialog blocks the page, alarms
 * included, so the user is asked first.
 */
export function PrintedDocument({ runningHead, isLandscape, onDone, children }: PrintedDocumentProps) {
  const printDocument = useEffectEvent(async (signal: AbortSignal) => {
    await document.fonts.ready;
    if (signal.aborted) return;
    if ((await printByHost(runningHead)) || !(await confirmBlockedPage())) onDone();
    else if (!signal.aborted) {
      addEventListener('afterprint', onDone, { signal });
      print();
    }
  });
  useEffect(() => asyncEffect((signal) => printDocument(signal)), []);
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
