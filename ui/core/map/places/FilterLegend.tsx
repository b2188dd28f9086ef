import { ActionIcon } from '@mantine/core';
import { Eye, EyeOff } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { type Text, useText } from '../../i18n/texts';
import { Panel } from '../../kit/Panel';
import { map as texts } from '../texts';
import { KindSign, type Sign } from './KindSign';
import type { KindFilter } from './kindFilter';
import styles from './places.module.css';

export interface LegendKind {
  label: Text;
  colour: string;
  /** How the kind is drawn on the chart. */
  sign?: Sign;
}

interface FilterLegendProps {
  title: Text;
  /** In the order of their lines. */
  kinds: Readonly<Record<string, LegendKind>>;
  filter: KindFilter;
  /** Where the data come from. */
  source: ReactNode;
  width?: number;
  /** Stands between the list and the source. */
  children?: ReactNode;
}

/** At the chart's right edge. */
const ABOVE_ZOOM = { x: -10, y: -76 };

/** A longer list would hide a small window's chart, and waits folded there. */
const MOST_IN_SMALL_WINDOW = 4;

/** A legend that is also the filter: each line shows or hides its kind on the chart. */
export function FilterLegend({ title, kinds, filter, source, width = 280, children }: FilterLegendProps) {
  const t = useText();
  const { visible, toggle, showAll, hideAll } = filter;
  const isFull = visible.size === Object.keys(kinds).length;
  const [isWide] = useState(() => window.matchMedia('(min-width: 1200px)').matches);
  const isLong = Object.keys(kinds).length > MOST_IN_SMALL_WINDOW;
  const label = t(isFull ? texts.hideAll : texts.showAll);
  const all = (
    <ActionIcon size={28} aria-label={label} title={label} onClick={isFull ? hideAll : showAll}>
      {isFull ? <EyeOff size={16} /> : <Eye size={16} />}
    </ActionIcon>
  );
  return (
    <Panel dark startsFolded={isLong && !isWide} at={ABOVE_ZOOM} title={t(title)} note={all} width={width}>
      <div className={styles.kinds}>
        {Object.entries(kinds).map(([kind, { label: name, colour, sign = 'square' }]) => (
          <button type="button" key={kind} aria-pressed={visible.has(kind)} onClick={() => toggle(kind)}>
            <KindSign sign={sign} colour={colour} isVisible={visible.has(kind)} />
            {t(name)}
          </button>
        ))}
      </div>
      {children}
      <div className={styles.soft}>{source}</div>
    </Panel>
  );
}
