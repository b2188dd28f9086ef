import { type LucideIcon, OctagonAlert } from 'lucide-react';
import { type KeyboardEvent, useRef } from 'react';
import { useText } from '../i18n/texts';
import styles from './kit.module.css';
import { Tooltip } from './Tooltip';
import { common } from './texts';

export interface Tab<Id extends string> {
  id: Id;
  label: string;
  icon?: LucideIcon;
  /** Shown in place of the label, which remains the accessible name. */
  short?: string;
  /** A number in the corner, hidden if 0. */
  badge?: number;
  /** Marks a tab that has content, such as a route or a result. */
  dot?: boolean;
  /** Marks a tab that needs attention now. */
  alarm?: boolean;
  /** Greys out a tab that has no content yet. */
  faded?: boolean;
  tooltip?: string;
  /** The button's `data-tour`, by which the discovery assistant points at it. */
  tour?: string;
}

interface TabsProps<Id extends string> {
  /** The look for each level of nesting: icons for the first, underlined words for the second, boxes for the third. */
  level: 'icons' | 'words' | 'boxes';
  label: string;
  tabs: readonly Tab<Id>[];
  selected: Id;
  onSelect: (id: Id) => void;
  tour?: string;
}

/** A bar of tabs. Draws only the tabs, not their content. */
export function Tabs<Id extends string>({ level, label, tabs, selected, onSelect, tour }: TabsProps<Id>) {
  const t = useText();
  const bar = useRef<HTMLDivElement>(null);

  /** Selects the next tab with the arrow keys, as is usual for a `tablist`. */
  function onKeyDown(event: KeyboardEvent) {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!step) return;
    const index = tabs.findIndex((tab) => tab.id === selected);
    const next = tabs[(index + step + tabs.length) % tabs.length];
    if (!next) return;
    event.preventDefault();
    onSelect(next.id);
    bar.current?.querySelector<HTMLElement>(`[data-tab="${next.id}"]`)?.focus();
  }

  return (
    <div
      ref={bar}
      className={`${styles.tabs} ${styles[level]}`}
      role="tablist"
      aria-label={label}
      data-tour={tour}
    >
      {tabs.map(({ id, label, icon: Icon, short = label, badge = 0, dot, alarm, faded, tooltip, tour }) => (
        <Tooltip key={id} content={tooltip}>
          <button
            type="button"
            role="tab"
            className={styles.tab}
            data-tab={id}
            data-tour={tour}
            data-faded={faded || undefined}
            aria-selected={id === selected}
            aria-label={alarm ? `${label}, ${t(common.alarm)}` : label}
            tabIndex={id === selected ? 0 : -1}
            onClick={() => onSelect(id)}
            onKeyDown={onKeyDown}
          >
            {Icon && <Icon size={level === 'icons' ? 20 : 16} aria-hidden />}
            {level !== 'icons' && short}
            {dot && <span className={styles.dot} />}
            {alarm && badge === 0 && <OctagonAlert size={14} className={styles.alarm} aria-hidden />}
            {badge > 0 && (
              <span className={styles.badge} data-alarm={alarm || undefined}>
                {badge}
              </span>
            )}
          </button>
        </Tooltip>
      ))}
    </div>
  );
}
