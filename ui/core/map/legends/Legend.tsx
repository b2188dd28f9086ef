import { ChevronDown, ChevronRight } from 'lucide-react';
import { Activity, type ReactNode, useEffect, useId, useRef } from 'react';
import { create } from 'zustand';
import { type Text, useText } from '../../i18n/texts';
import { mantineColors } from '../../kit/theme';
import styles from './legends.module.css';

/** The one section that is open: the others are their titles, so that all of them are in sight. */
const useOpenLegend = create<{ open: string | null }>()(() => ({ open: null }));

interface LegendProps {
  title: Text;
  /** Stands at the right of the title, also while the section is folded. */
  tools?: ReactNode;
  /** Dark in the light theme too, for colours that need it. */
  dark?: boolean;
  /** Explains nothing on the chart: it opens by itself only while no other section is open. */
  isAside?: boolean;
  children: ReactNode;
}

/** A section of the panel "Legend". The one that came last is open. */
export function Legend({ title, tools, dark, isAside = false, children }: LegendProps) {
  const t = useText();
  const id = useId();
  const isOpen = useOpenLegend((s) => s.open === id);
  const isNew = useRef(true);
  useEffect(() => {
    if (isNew.current) useOpenLegend.setState(({ open }) => ({ open: isAside && open ? open : id }));
    isNew.current = false; // shown again, the panel is as it was left
  }, [id, isAside]);
  const Chevron = isOpen ? ChevronDown : ChevronRight;
  return (
    <section className={styles.legend} aria-label={t(title)}>
      <header>
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => useOpenLegend.setState({ open: isOpen ? null : id })}
        >
          <Chevron size={16} aria-hidden /> {t(title)}
        </button>
        {tools}
      </header>
      <Activity mode={isOpen ? 'visible' : 'hidden'}>
        <div className={dark ? `${styles.dark} face` : undefined} style={dark ? mantineColors : undefined}>
          {children}
        </div>
      </Activity>
    </section>
  );
}
