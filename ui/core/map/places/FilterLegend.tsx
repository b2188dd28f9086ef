import { Eye, EyeOff } from 'lucide-react';
import type { ReactNode } from 'react';
import { type Text, useText } from '../../i18n/texts';
import { IconButton } from '../../kit/IconButton';
import { Legend } from '../legends/Legend';
import { mapTools as texts } from '../mapTexts';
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
  /** In the order in which they are listed. */
  kinds: Readonly<Record<string, LegendKind>>;
  filter: KindFilter;
  /** Attribution of the data. */
  source: ReactNode;
  /** Shown between the list and the source. */
  children?: ReactNode;
}

/** A legend that is also the filter: each line shows or hides its kind on the chart. */
export function FilterLegend({ title, kinds, filter, source, children }: FilterLegendProps) {
  const t = useText();
  const { visible, toggle, showAll, hideAll } = filter;
  const isFull = visible.size === Object.keys(kinds).length;
  const label = t(isFull ? texts.hideAll : texts.showAll);
  const toggleAll = (
    <IconButton icon={isFull ? EyeOff : Eye} label={label} onClick={isFull ? hideAll : showAll} />
  );
  return (
    <Legend title={title} tools={toggleAll}>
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
    </Legend>
  );
}
