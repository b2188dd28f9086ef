import type { SyntheticEvent } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Dialog } from '../../core/kit/Dialog';
import { nav } from '../texts';
import styles from './manual.module.css';

/**
 * The user manual over the page. In a tab of its own it would put the page away, and on a phone or tablet that ends the
 * watches.
 */
export function ManualDialog({ onClose }: { onClose: () => void }) {
  const t = useText();
  const language = useContentLanguage();
  const closeByEscape = ({ currentTarget }: SyntheticEvent<HTMLIFrameElement>) =>
    currentTarget.contentWindow?.addEventListener('keydown', ({ key }) => key === 'Escape' && onClose());
  return (
    <Dialog title={t(nav.manual)} size={760} classNames={{ body: styles.body }} onClose={onClose}>
      <iframe
        className={styles.page}
        title={t(nav.manual)}
        src={`docs/${language}.html`}
        onLoad={closeByEscape}
      />
    </Dialog>
  );
}
