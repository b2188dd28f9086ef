/*
 * Renders the heading row of a briefing, with the refresh button first and then the buttons the
 * caller passes as children.
 */
import { RefreshCw } from 'lucide-react';
import type { ReactNode } from 'react';
import { type Text, useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import styles from './briefing.module.css';
import { briefing as texts } from './briefingTexts';
import type { Briefing } from './useBriefing';

interface BriefingHeadProps {
  title: Text;
  briefing: Briefing;
  /** Further buttons. */
  children?: ReactNode;
}

/** A briefing's title with its buttons. The first one fetches a new forecast. */
export function BriefingHead({ title, briefing: { isLoading, retry }, children }: BriefingHeadProps) {
  // The button is off while isLoading is true, so a second press can't call retry during a fetch.
  const t = useText();
  return (
    <header className={styles.head}>
      <h2>{t(title)}</h2>
      <IconButton size={36} icon={RefreshCw} label={t(texts.refresh)} disabled={isLoading} onClick={retry} />
      {children}
    </header>
  );
}
