import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { useText } from '../i18n/texts';
import { hasRoomForOne } from '../session/useSidebar';
import styles from './browser.module.css';
import { IconButton } from './IconButton';
import kit from './kit.module.css';
import { browser as texts } from './kitTexts';
import { useKeptScroll } from './useKeptScroll';

interface BrowsedPageProps {
  name: string;
  /** Shown before the name, such as a flag. */
  mark?: ReactNode;
  /** Shown at the right of the name. */
  note?: ReactNode;
  onBack: () => void;
  children: ReactNode;
}

/** The page of an item chosen from a `Browser`, in place of the list. */
export function BrowsedPage({ name, mark, note, onBack, children }: BrowsedPageProps) {
  const t = useText();
  const box = useRef<HTMLElement>(null);
  useKeptScroll(box, hasRoomForOne() ? 'own top' : 0); // on a phone the bars of tabs would fill the sidebar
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
