import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { useText } from '../i18n/texts';
import styles from './browser.module.css';
import { IconButton } from './IconButton';
import kit from './kit.module.css';
import { browser as texts } from './kitTexts';
import { useKeptScroll } from './useKeptScroll';

interface BrowsedPageProps {
  name: string;
  /** Stands before the name. */
  mark?: ReactNode;
  /** Stands at its right. */
  note?: ReactNode;
  onBack: () => void;
  children: ReactNode;
}

/** What was chosen from a `Browser`, in place of the list. */
export function BrowsedPage({ name, mark, note, onBack, children }: BrowsedPageProps) {
  const t = useText();
  const box = useRef<HTMLElement>(null);
  useKeptScroll(box, 0);
  return (
    <article ref={box} className={styles.page} aria-label={name}>
      <header className={kit.titleLine}>
        <IconButton icon={ArrowLeft} label={t(texts.back)} size={36} onClick={onBack} />
        <h2>
          {mark} {name}
        </h2>
        {note}
      </header>
      {children}
    </article>
  );
}
