import { useMemo } from 'react';
import { formatNumber } from '../core/i18n/format';
import { type ContentLanguage, useContentLanguage } from '../core/i18n/language';
import { type TextLookup, useText } from '../core/i18n/texts';
import { clockText, dayAndClockText, dayText } from '../core/i18n/times';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { Empty, Waiting } from '../core/kit/phases';
import { Notice } from '../core/kit/signals';
import { common } from '../core/kit/texts';
import { useDraught } from '../core/settings/draught';
import { tides } from '../ocean/oceanTexts';
import { stationText } from '../ocean/tides/stationText';
import { TidesOffline } from '../ocean/tides/TidesOffline';
import { heightText } from '../ocean/tides/tideRange';
import { turnLines } from '../ocean/tides/turnLines';
import { useTidePrediction } from '../ocean/tides/useTidePrediction';
import type { RoutePoint } from '../planning/routes/alongRoute';
import type { Passage } from '../routing/passage/simulatePassage';
import styles from './briefing.module.css';
import { tideTexts as texts } from './briefingTexts';
import { DraughtField } from './DraughtField';
import { AROUND_MS, type PassageEnd, TIDE_SAFETY_MARGIN_M, tideAtEnd } from './tideAtEnd';

/** The tide at the start or the end of the passage, for twelve hours before and after the boat is there. */
export function useTideAtEnd(points: readonly RoutePoint[], passage: Passage, isArrival: boolean) {
  const t = useText();
  const place = (isArrival ? points.at(-1) : points[0]) as RoutePoint;
  const timeMs = isArrival ? passage.arrivalMs : passage.departureMs;
  const draught = useDraught();
  const { tide, retry } = useTidePrediction(place, timeMs - AROUND_MS, timeMs + AROUND_MS);
  const end: PassageEnd = {
    lat: place.lat,
    lng: place.lng,
    isArrival,
    timeMs,
    name: place.name || t(isArrival ? texts.arrivalEnd : texts.departureEnd),
  };
  const summary = useMemo(
    () =>
      tide && tide !== 'waiting' && tide.predictions.length > 0
        ? tideAtEnd(tide, timeMs, draught.draughtM)
        : null,
    [tide, timeMs, draught.draughtM],
  );
  return { end, tide, summary, draught, retry };
}
export type EndTide = ReturnType<typeof useTideAtEnd>;

export const endName = ({ end }: Pick<EndTide, 'end'>, t: TextLookup, language: ContentLanguage) =>
  t(end.isArrival ? texts.arrival : texts.departure, {
    name: end.name,
    time: dayAndClockText(end.timeMs, language),
  });

const clock = (timeMs: number) => clockText(timeMs).slice(0, 5);

/** The times when there is enough water for the keel, or why they aren't known. */
function windowText(
  { summary, draught: { draughtM, isAssumed } }: EndTide,
  t: TextLookup,
  language: ContentLanguage,
): string {
  const windows = summary?.windows ?? 'unknown';
  if (windows === 'unknown') return t(tides.useTable);
  const dayAndClock = (timeMs: number) => `${dayText(timeMs, language)} ${clock(timeMs)}`;
  const windowTexts =
    windows === 'unsure'
      ? [t(texts.unsure)]
      : windows.map(({ fromMs, toMs, unknownEnds }) => {
          const from = dayAndClock(fromMs);
          const to = dayAndClock(toMs);
          if (unknownEnds === 'both') return t(texts.always);
          if (unknownEnds === 'before') return t(texts.until, { to });
          if (unknownEnds === 'after') return t(texts.from, { from });
          const isOneDay = dayText(fromMs, language) === dayText(toMs, language);
          return `${from} → ${isOneDay ? clock(toMs) : to}`;
        });
  const level = formatNumber(Math.round(10 * (draughtM + TIDE_SAFETY_MARGIN_M)) / 10);
  const title = t(isAssumed ? texts.aboveAssumed : texts.above, { level, keel: formatNumber(draughtM) });
  return `${title}${t(common.colon)} ${windowTexts.join(' · ') || t(texts.never)}`;
}

/** What is known of the tide at one end of the passage, in lines for screen, paper and language model. */
export interface TideLines {
  /** The gauges, and the datum of their heights. */
  source: string;
  /** Where the tide differs from that at the gauges, or why there is none. */
  remark: string | null;
  /** High and low waters, the height when the boat is there, and the times with enough water for her keel. */
  heights: string[];
}

/** Null while no tide is known. */
export function tideLines(endTide: EndTide, t: TextLookup, language: ContentLanguage): TideLines | null {
  const { tide, summary } = endTide;
  if (!tide || tide === 'waiting') return null;
  const { station, remark } = tide;
  if (!summary) return { source: '', remark: t(remark ?? tides.noneHere), heights: [] };
  const datum = station && t(tides.heightsAbove, { datum: station.datum });
  return {
    source: [stationText(tide, t), datum].filter(Boolean).join('. '),
    remark: remark ? t(remark) : null,
    heights: [
      ...turnLines(summary.turns, t, language),
      ...(summary.height ? [t(texts.atThatTime, { height: heightText(summary.height) })] : []),
      ...(summary.isAboveChartDatum ? [] : [t(texts.otherDatum)]),
      windowText(endTide, t, language),
    ],
  };
}

/** A line of `TideLines`, which doesn't break within a range of heights. */
export const TideLine = ({ text }: { text: string }) =>
  text.split(/(\S+–\S+)/).map((part, i) =>
    i % 2 ? (
      <span key={part} className={styles.range}>
        {part}
      </span>
    ) : (
      part
    ),
  );

/** Whether a height at one of the ends can be added to a charted depth. */
export const canAddChart = (endTides: readonly EndTide[]) =>
  endTides.some(({ summary }) => summary && summary.windows !== 'unknown');

/** The tides at both ends of the passage, with the times when there is enough water for the keel. */
export function TidalWindowsSection({ endTides }: { endTides: readonly EndTide[] }) {
  const t = useText();
  return (
    <Section title={t(texts.title)} note="UTC">
      {endTides.every(({ tide }) => !tide) ? (
        <TidesOffline isOffline onRetry={() => endTides.forEach(({ retry }) => void retry())}>
          {t(tides.offlineHint)}
        </TidesOffline>
      ) : (
        endTides.map((endTide) => <EndTideLines key={String(endTide.end.isArrival)} endTide={endTide} />)
      )}
      {canAddChart(endTides) && <p className={kit.note}>{t(texts.addChart)}</p>}
      <DraughtField />
    </Section>
  );
}

function EndTideLines({ endTide }: { endTide: EndTide }) {
  const t = useText();
  const language = useContentLanguage();
  const { tide, summary, retry } = endTide;
  const content = () => {
    if (tide === 'waiting') return <Waiting lines={2}>{t(tides.waiting)}</Waiting>;
    if (!tide) return <TidesOffline onRetry={retry} />;
    if (!summary) return <Empty>{t(tide.remark ?? tides.noneHere)}</Empty>;
    const lines = tideLines(endTide, t, language);
    return (
      lines && (
        <>
          <span className={kit.soft}>{lines.source}</span>
          {lines.remark && <Notice signal="warn">{lines.remark}</Notice>}
          {lines.heights.map((line) => (
            <div key={line}>
              <TideLine text={line} />
            </div>
          ))}
        </>
      )
    );
  };
  return (
    <div className={styles.end}>
      <b>{endName(endTide, t, language)}</b>
      <div>{content()}</div>
    </div>
  );
}
