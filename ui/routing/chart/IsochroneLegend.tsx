/*
 * Draws a dark chart legend whose sections explain the route lines and waits, the wind marks, the
 * comfort colours, and the day labels with their thin line. The route rows come from a constant
 * table, while the other entries are written out in the markup. No route is passed in, so the
 * legend also lists colours that the route on the chart may not contain. Texts are looked up at
 * each render.
 */
import { CirclePause } from 'lucide-react';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { Legend } from '../../core/map/legends/Legend';
import styles from '../../core/map/legends/legends.module.css';
import { isochroneLegend as texts } from '../texts';
import { dayName, isoPointColor } from './isochroneDrawing';
import { WAIT_COLOUR } from './isochroneMarks';

/**
 * The same colours that `isoPointColor` gives a sailed leg with known comfort: a score of 70 or
 * more is green, 40 to below 70 yellow, below 40 red. They are copies, so a change there must be
 * repeated here.
 */
const [COMFORTABLE, MODERATE, ROUGH] = ['#34d399', '#facc15', '#f87171'];

/**
 * The colour is also the React key of a row, so two rows can't share one. The blue of motoring
 * repeats the literal in `isoPointColor`.
 */
const LINES: readonly { label: Text; colour: string; dashed?: boolean }[] = [
  { label: texts.sailComfort, colour: COMFORTABLE },
  { label: texts.sailModerate, colour: MODERATE },
  { label: texts.sailRough, colour: ROUGH },
  { label: texts.sailSeaUnknown, colour: isoPointColor(false, null) },
  { label: texts.motoring, colour: '#60a5fa', dashed: true },
  { label: texts.directRoute, colour: '#94a3b8', dashed: true },
];

/** The legend of the routed passage. */
export function IsochroneLegend() {
  const t = useText();
  // Needed for the sample day label only. That label is today in UTC: at 23:30 in a zone two hours
  // behind UTC it already names tomorrow.
  const language = useContentLanguage();
  return (
    <Legend dark title={texts.title}>
      <Section title={t(texts.routeSection)}>
        {LINES.map(({ label, colour, dashed }) => (
          <div key={colour} className={styles.line}>
            <svg viewBox="0 0 26 4" width="26" height="4" aria-hidden="true">
              <path
                d="M0 2H26"
                stroke={colour}
                strokeWidth="3"
                strokeDasharray={dashed ? '2 2' : undefined}
              />
            </svg>
            {t(label)}
          </div>
        ))}
        <div className={styles.line}>
          <CirclePause size={16} color={WAIT_COLOUR} aria-hidden /> {t(texts.waits)}
        </div>
      </Section>
      <Section title={t(texts.windSection)}>
        <div className={styles.line}>
          <b style={{ color: COMFORTABLE }}>↓</b> {t(texts.windArrow)}
        </div>
        <div className={styles.line}>
          <b style={{ color: COMFORTABLE }}>25</b> {t(texts.windSpeed)}
        </div>
        <p className={styles.source}>{t(texts.windColorHint)}</p>
      </Section>
      <Section title={t(texts.comfortSection)}>
        <div
          className={styles.scale}
          style={{ background: `linear-gradient(to right, ${ROUGH}, ${MODERATE}, ${COMFORTABLE})` }}
        />
        <div className={styles.scaleNames}>
          <span>{t(texts.rough)}</span>
          <span>{t(texts.moderate)}</span>
          <span>{t(texts.comfortable)}</span>
        </div>
      </Section>
      <Section title={t(texts.daysSection)}>
        <div className={styles.line}>
          <b>{dayName(Date.now(), language)}</b> {t(texts.dayHint)}
        </div>
        <div className={styles.line}>
          <svg viewBox="0 0 26 4" width="26" height="4" aria-hidden="true">
            <path d="M0 2H26" stroke="#94a3b8" />
          </svg>
          {t(texts.frontHint)}
        </div>
      </Section>
      <p className={styles.hint}>{t(texts.interactionHint)}</p>
    </Legend>
  );
}
