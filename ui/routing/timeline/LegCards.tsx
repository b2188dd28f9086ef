/*
 * Sums up the comfort of a passage's legs in a section heading and shows the legs as cards.
 * LegCards picks the legs to show, and LegCard turns one of them into a button with its figures, a
 * word and a colour. The caller holds the hover state: a card reports its leg's fromIndex through
 * onHoverLeg and gets isHovered back, so a leg hovered elsewhere is marked and scrolled to here as
 * well.
 */
import { type CSSProperties, useEffect, useRef } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { formatCount, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { signalIcon } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { fromTo } from '../../planning/routes/fromTo';
import { comfortLabel } from '../../weather/seaState';
import { courseText } from './courseText';
import type { ComfortMark, PassageTimeline, PassageTimelineLeg, Range } from './passageTimeline';
import styles from './timeline.module.css';
import { passageTimeline, timeline as texts } from './timelineTexts';

/**
 * CSS variable names without the leading dashes: 'moderate' makes the card's --mark var(--warn).
 * Unsure and unknown share a colour, so the card's word has to tell them apart.
 */
const COLOURS: Record<ComfortMark, string> = {
  good: 'good',
  unsure: 'soft',
  unknown: 'soft',
  moderate: 'warn',
  rough: 'danger',
};

interface LegCardsProps {
  timeline: PassageTimeline;
  names: readonly string[];
  /**
   * Compared with a leg's fromIndex, not its position among the cards, which differs once only the
   * roughest are shown.
   */
  hoveredLeg: number | null;
  onHoverLeg(index: number | null): void;
}

/** Number of legs above which only the roughest ones get a card. An imported track can have hundreds. */
export const MANY_LEGS = 30;
const ROUGHEST_COUNT = 10;

/**
 * The filter makes a new array, so sorting leaves the timeline's own legs alone. Lowest comfort
 * comes first for the cut, then the second sort restores the order of travel. Legs without a
 * comfort drop out, so there can be fewer than ten cards.
 */
const roughestOf = (legs: readonly PassageTimelineLeg[]) =>
  legs
    .filter(({ comfort }) => comfort !== null)
    .sort((a, b) => (a.comfort as number) - (b.comfort as number))
    .slice(0, ROUGHEST_COUNT)
    .sort((a, b) => a.fromIndex - b.fromIndex);

/** Cards of the legs, with duration, weather and lowest comfort. */
export function LegCards({ timeline, names, hoveredLeg, onHoverLeg }: LegCardsProps) {
  const t = useText();
  const { legs, averageComfort } = timeline;
  const comforts = legs.flatMap(({ comfort }) => comfort ?? []);
  const formatIndex = (value: number | null) => (value === null ? UNKNOWN : formatNumber(value, 1));
  // A single leg without a comfort makes the minimum unknown, since that leg could be the lowest.
  const least = comforts.length === legs.length ? Math.min(...comforts) : null;
  const summary = `${t(texts.comfort)} ${t(texts.comfortAvg)} ${formatIndex(averageComfort)} · ${t(texts.comfortMin)} ${formatIndex(least)}`;
  const legsToShow = legs.length > MANY_LEGS ? roughestOf(legs) : legs;
  return (
    <Section title={t(texts.legSummary)} note={summary}>
      {legsToShow.length < legs.length && (
        <p className={kit.note}>{t(texts.roughestLegs, { shown: legsToShow.length, all: legs.length })}</p>
      )}
      <div className={styles.cards}>
        {legsToShow.map((leg) => (
          <LegCard
            key={leg.fromIndex}
            leg={leg}
            names={names}
            isHovered={hoveredLeg === leg.fromIndex}
            onHoverLeg={onHoverLeg}
          />
        ))}
      </div>
    </Section>
  );
}

interface LegCardProps extends Pick<LegCardsProps, 'names' | 'onHoverLeg'> {
  leg: PassageTimelineLeg;
  isHovered: boolean;
}

function LegCard({ leg, names, isHovered, onHoverLeg }: LegCardProps) {
  const t = useText();
  const ref = useRef<HTMLButtonElement>(null);
  // Brings the card into view when its leg is hovered in the chart or focused. With the pointer
  // already on the card it stays put, or it would slide away from under the pointer.
  useEffect(() => {
    if (isHovered && !ref.current?.matches(':hover'))
      ref.current?.scrollIntoView({ block: 'nearest', inline: 'center' });
  }, [isHovered]);
  const { fromIndex, toIndex, distanceNm, coursesDeg, departureMs, arrivalMs, comfort, mark } = leg;
  // The first match wins, so exceeded limits hide every other word. The comfort's own label is
  // reached only by the marks good, rough and unknown; without a comfort, the mark supplies the
  // word.
  const comfortText = () => {
    if (leg.exceedsLimits) return texts.beyondLimits;
    if (mark === 'unsure') return texts.unsure;
    if (mark === 'moderate') return passageTimeline.moderate; // a limit or danger can make it worse than the comfort
    if (comfort !== null) return comfortLabel(comfort).label;
    return mark === 'unknown' ? texts.unknown : passageTimeline[mark];
  };
  const Icon = mark === 'rough' ? signalIcon.danger : mark === 'moderate' ? signalIcon.warn : null;
  // The Set merges ends that look the same once formatted: 12 and 18 give "12–18 kts", 12 and 12
  // give "12 kts". Null gives the unknown sign with the unit.
  const range = (values: Range | null, decimals: number, unit: string) => {
    const ends = values ? [values.min, values.max].map((value) => formatNumber(value, decimals)) : [UNKNOWN];
    return `${[...new Set(ends)].join('–')} ${unit}`;
  };
  const figure = comfort === null ? UNKNOWN : formatNumber(comfort, 1);
  return (
    <button
      ref={ref}
      type="button"
      className={styles.card}
      style={{ '--mark': `var(--${COLOURS[mark]})` } as CSSProperties}
      data-hovered={isHovered || undefined}
      onPointerEnter={() => onHoverLeg(fromIndex)}
      onPointerLeave={() => onHoverLeg(null)}
      onFocus={() => onHoverLeg(fromIndex)}
      onBlur={() => onHoverLeg(null)}
    >
      <Tooltip content={t(texts.leastComfort, { index: figure })}>
        <span className={styles.ring}>{figure}</span>
      </Tooltip>
      <div>
        <b>{fromTo(names[fromIndex] ?? '', names[toIndex] ?? '')}</b>
        <div className={kit.note}>
          {formatCount(distanceNm)} NM · {formatDaysHoursMinutes((arrivalMs - departureMs) / HOUR_MS)} ·{' '}
          {courseText(coursesDeg, t)}
        </div>
        <div>
          {range(leg.windKn, 0, 'kts')} · {range(leg.wavesM, 1, 'm')}
        </div>
        <span className={styles.word}>
          {Icon && <Icon size={12} aria-hidden />} {t(comfortText())}
        </span>
      </div>
    </button>
  );
}
