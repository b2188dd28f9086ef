import { ActionIcon } from '@mantine/core';
import { useMergedRef } from '@mantine/hooks';
import { ChevronDown, ChevronUp, GripVertical, type LucideIcon, X } from 'lucide-react';
import { Activity, type HTMLAttributes, type ReactNode, type Ref, useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { useText } from '../i18n/texts';
import { Boundary, type PartFailure, useFailureReason } from './Boundary';
import { ICON, keepFree, useChartRoom, useFloating, useGivesWay } from './floating';
import type { Place } from './freePlace';
import styles from './kit.module.css';
import { Failed } from './phases';
import { boundary, common } from './texts';
import { mantineColors } from './theme';

interface PanelProps {
  title: ReactNode;
  icon?: LucideIcon;
  /** Stands at the right of the title: the age of old data, a count. */
  note?: ReactNode;
  onClose?: () => void;
  /**
   * Where it would like to float, from the chart's upper left corner; negative numbers count from its right and lower
   * edge. A panel that a chart button opens stands beside that button.
   */
  at?: Place;
  /** For a panel whose place is kept until the next start. */
  isExpectedThere?: boolean;
  onPut?: (place: Place) => void;
  /** It speaks of a place on the chart, which stays in sight. */
  leavesSight?: boolean;
  /** It serves a second chart: this share of the width, at the left, belongs to the first one. */
  leavesLeft?: number;
  /** Doesn't float: stands where it is drawn. */
  inPlace?: boolean;
  /** Pixels, or a CSS length: its per cents are those of the chart. */
  width?: number | string;
  /** Can be folded to its head, as all that float can. */
  folds?: boolean;
  /** Folded at first, and again when this comes true. */
  startsFolded?: boolean;
  /** Dark in the light theme too, for content whose scales are bright. */
  dark?: boolean;
  tour?: string;
  children: ReactNode;
}

/** Below the button that opens the layers. */
const FIRST_PLACE = { x: 30, y: 84 };

/** A panel over the chart. It finds a free place when it opens, and can be dragged to another. */
export function Panel({ inPlace, at = FIRST_PLACE, ...panel }: PanelProps) {
  const room = useChartRoom((s) => s.room);
  if (inPlace) return <Frame {...panel} />;
  return room && createPortal(<FloatingPanel at={at} {...panel} />, room);
}

function FloatingPanel({ at, ...panel }: PanelProps & { at: Place }) {
  const { title, tour, isExpectedThere, onPut, leavesSight, leavesLeft } = panel;
  const name = typeof title === 'string' ? title : (tour ?? '');
  const { ref, handle } = useFloating<HTMLElement>(name, at, {
    isExpectedThere,
    onPut,
    leavesSight,
    leavesLeft,
  });
  return <Frame frame={ref} handle={handle} {...panel} folds />;
}

interface FrameProps extends PanelProps {
  frame?: Ref<HTMLElement>;
  /** Makes the head something to drag the panel by. */
  handle?: HTMLAttributes<HTMLElement>;
}

function Frame({ title, icon: Icon, note, onClose, frame, handle, ...panel }: FrameProps) {
  const { width, folds, startsFolded = false, dark, tour, children } = panel;
  const t = useText();
  const [folded, setFolded] = useState(startsFolded);
  useEffect(() => {
    if (startsFolded) setFolded(true);
  }, [startsFolded]);
  const givesWay = useGivesWay(() => setFolded(true));
  const ref = useMergedRef(frame, folds ? givesWay : null);
  const isLow = useChartRoom((s) => s.isLow);
  const isIcon = isLow && folded && handle && Icon && !onClose; // a legend
  return (
    <section
      ref={ref}
      className={`${styles.panel} ${handle ? styles.floating : ''} ${folded ? styles.folded : ''} ${dark ? 'face' : ''}`}
      style={{ ...(dark ? mantineColors : {}), width: folded && handle ? undefined : width }}
      {...{ [isIcon ? ICON : 'data-floats']: true }}
      {...(folded && !handle ? keepFree : {})} // it can't look for another place
      data-tour={tour}
      aria-label={typeof title === 'string' ? title : undefined}
    >
      <header
        className={styles.panelHead}
        {...handle}
        data-movable={handle ? true : undefined}
        title={isIcon && typeof title === 'string' ? title : undefined}
      >
        {handle && !isIcon && <GripVertical size={14} color="var(--soft)" aria-hidden />}
        {Icon && <Icon size={16} aria-hidden />}
        {!isIcon && <span className={styles.panelTitle}>{title}</span>}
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
      {/* Folded by another panel, it keeps what was typed. */}
      <Activity mode={folded ? 'hidden' : 'visible'}>
        <div className={styles.panelBody}>
          <Boundary>{children}</Boundary>
        </div>
      </Activity>
    </section>
  );
}

/** Stands over the chart in place of a panel that failed. */
export function PanelFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  return (
    <Panel title={t(boundary.partFailed)} width={300}>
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
