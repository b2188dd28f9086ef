import { ChevronDown, ChevronRight } from 'lucide-react';
import { Activity, type ReactNode, useEffect, useId, useRef } from 'react';
import { create } from 'zustand';
import { type Text, useText } from '../../i18n/texts';
import { mantineColors } from '../../kit/theme';
import styles from './legends.module.css';

/** Id of the only section that is unfolded, so that the titles of all others fit in the panel. */
const useOpenLegend = create<{ open: string | null }>()(() => ({ open: null }));

interface LegendProps {
  title: Text;
  /** Buttons at the right of the title, also while the section is folded. */
  tools?: ReactNode;
  /** Has a dark background in the light theme, too, for colours that need it. */
  dark?: boolean;
  /** For a section that doesn't explain the chart: it unfolds by itself only if no other section is open. */
  isAside?: boolean;
  children: ReactNode;
}

/** A section of the panel "Legend". It unfolds when it is added, and folds the previous one. */
export function Legend({ title, tools, dark, isAside = false, children }: LegendProps) {
  const t = useText();
  const id = useId();
  const isOpen = useOpenLegend((s) => s.open === id);
  const isNew = useRef(true);
  useEffect(() => {
    if (isNew.current) useOpenLegend.setState(({ open }) => ({ open: isAside && open ? open : id }));
    isNew.current = false; // when the panel is shown again, its sections stay as they were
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
