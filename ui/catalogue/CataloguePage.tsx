/*
 * Lays out a page with a back button, the name as its heading and the coloured id, above the
 * children that the caller passes. It keeps no state except a ref to the article, which it hands
 * to `useKeptScroll`, and leaves it to `onBack` to bring the list back.
 */
import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { useKeptScroll } from '../core/kit/useKeptScroll';
import { Identifier } from './CatalogueList';
import styles from './catalogue.module.css';
import { catalogue as texts } from './catalogueTexts';

interface CataloguePageProps {
  id: string;
  name: string;
  /** Of its ocean. */
  colour: string;
  onBack: () => void;
  children: ReactNode;
}

/** A passage or a voyage, in place of the list that it was chosen from. */
export function CataloguePage({ id, name, colour, onBack, children }: CataloguePageProps) {
  const t = useText();
  const box = useRef<HTMLElement>(null);
  useKeptScroll(box, 0);
  return (
    <article ref={box} className={styles.page} aria-label={name}>
      <header className={styles.head}>
        <IconButton icon={ArrowLeft} label={t(texts.back)} size={36} onClick={onBack} />
        <h2>{name}</h2>
        <Identifier id={id} colour={colour} />
      </header>
      {children}
    </article>
  );
}
