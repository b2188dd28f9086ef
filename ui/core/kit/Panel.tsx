import { ActionIcon } from '@mantine/core';
import { ChevronDown, ChevronUp, GripVertical, type LucideIcon, X } from 'lucide-react';
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react';
import { useText } from '../i18n/texts';
import { Boundary, type PartFailure, useFailureReason } from './Boundary';
import styles from './kit.module.css';
import { Failed } from './phases';
import { boundary, common } from './texts';
import { mantineColors } from './theme';
import { type Dragged, type Place, useDragged } from './useDragged';

interface PanelProps {
  title: ReactNode;
  icon?: LucideIcon;
  /** Stands at the right of the title: the age of old data, a count. */
  note?: ReactNode;
  onClose?: () => void;
  /** From the chart's upper left corner; a panel with a place can be dragged. */
  at?: Place;
  /** In place of `at`, a place that outlives the panel. */
  dragged?: Dragged;
  /** Where the panel stands when it isn't dragged. */
  style?: CSSProperties;
  width?: number;
  /** Can be folded to its head. */
  folds?: boolean;
  /** Folded at first, and again when this comes true. */
  startsFolded?: boolean;
  /** Dark in the light theme too, for content whose scales are bright. */
  dark?: boolean;
  tour?: string;
  children: ReactNode;
}

/** What an open panel needs to be of use, and a folded one to be seen. */
const OPEN_PX = 230;
const FOLDED_PX = 46;

/** A panel that floats over the chart. */
export function Panel({
  title,
  icon: Icon,
  note,
  onClose,
  at,
  dragged,
  style,
  width,
  folds,
  startsFolded = false,
  dark,
  tour,
  children,
}: PanelProps) {
  const t = useText();
  const [folded, setFolded] = useState(startsFolded);
  useEffect(() => {
    if (startsFolded) setFolded(true);
  }, [startsFolded]);
  const [start] = useState(at ?? { x: 0, y: 0 });
  const own = useDragged(start);
  const { place, handle } = dragged ?? own;
  const movable = Boolean(at ?? dragged);
  // Until the sailor moves it, it stands inside the chart, also when the instruments have made that low.
  const lowest = `max(10px, 100% - ${folded ? FOLDED_PX : OPEN_PX}px)`;
  const top = place === start ? `min(${place.y}px, ${lowest})` : place.y;
  const position = movable ? { left: place.x, top } : undefined;
  const room = at && { maxHeight: `calc(100% - min(${start.y}px, ${lowest}) - 10px)` };
  return (
    <section
      className={`${styles.panel} ${folded ? styles.folded : ''} ${dark ? 'face' : ''}`}
      style={{ ...(dark ? mantineColors : {}), width, ...room, ...style, ...position }}
      data-floats
      data-tour={tour}
      aria-label={typeof title === 'string' ? title : undefined}
    >
      <header className={styles.panelHead} {...(movable ? { ...handle, 'data-movable': true } : {})}>
        {movable && <GripVertical size={14} color="var(--soft)" aria-hidden />}
        {Icon && <Icon size={16} aria-hidden />}
        <span className={styles.panelTitle}>{title}</span>
        {note}
        {folds && (
          <ActionIcon
            size={28}
            aria-label={t(folded ? common.unfold : common.fold)}
            aria-expanded={!folded}
            onClick={() => setFolded(!folded)}
          >
            {folded ? <ChevronDown size={16} /> : <ChevronUp size={16} />}
          </ActionIcon>
        )}
        {onClose && (
          <ActionIcon size={28} aria-label={t(common.close)} onClick={onClose}>
            <X size={16} />
          </ActionIcon>
        )}
      </header>
      {!folded && (
        <div className={styles.panelBody}>
          <Boundary>{children}</Boundary>
        </div>
      )}
    </section>
  );
}

/** Stands over the chart in place of a panel that failed. */
export function PanelFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  return (
    <Panel title={t(boundary.partFailed)} at={{ x: 30, y: 80 }} width={300}>
      <Failed title={reason} onRetry={failure.retry} />
    </Panel>
  );
}

/** A part of a panel or of the sidebar. */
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
