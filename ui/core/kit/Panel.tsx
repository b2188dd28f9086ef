import { ActionIcon } from '@mantine/core';
import { type LucideIcon, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { useText } from '../i18n/texts';
import { Boundary } from './Boundary';
import styles from './kit.module.css';
import { common } from './texts';

interface PanelProps {
  title: string;
  icon?: LucideIcon;
  /** Shown at the right of the title: the age of old data, a count. */
  note?: ReactNode;
  onClose?: () => void;
  children: ReactNode;
}

/** A card with a head. Panels over the chart don't use it: the shell draws their frame. */
export function Panel({ title, icon: Icon, note, onClose, children }: PanelProps) {
  const t = useText();
  return (
    <section className={styles.panel} aria-label={title}>
      <header className={styles.panelHead}>
        {Icon && <Icon size={16} aria-hidden />}
        <span className={styles.panelTitle}>{title}</span>
        {note}
        {onClose && (
          <ActionIcon size={28} aria-label={t(common.close)} onClick={onClose}>
            <X size={16} />
          </ActionIcon>
        )}
      </header>
      <div className={styles.panelBody}>
        <Boundary>{children}</Boundary>
      </div>
    </section>
  );
}

/** A part of a panel or of the sidebar, with an optional title and a note at its right. */
export function Section({
  title,
  note,
  children,
}: {
  title?: ReactNode;
  note?: ReactNode;
  children: ReactNode;
}) {
  return (
    <section className={styles.section}>
      {(title || note) && (
        <div className={styles.sectionHead}>
          <h3>{title}</h3>
          <span className={styles.soft}>{note}</span>
        </div>
      )}
      {children}
    </section>
  );
}
