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
import { tides } from '../ocean/oceanTexts';
import { TideStationName } from '../ocean/tides/TideCurve';
import { TidesOffline } from '../ocean/tides/TidesOffline';
import { useTidePrediction } from '../ocean/tides/useTidePrediction';
import type { RoutePoint } from '../planning/routes/alongRoute';
import type { Passage } from '../routing/passage/simulatePassage';
import styles from './briefing.module.css';
import { tideTexts as texts } from './briefingTexts';
import { AROUND_MS, type PassageEnd, TIDE_SAFETY_MARGIN_M, type TideAtEnd, tideAtEnd } from './tideAtEnd';
import { useKeelM } from './useBriefing';

/** The tide at the start or the end of the passage, for twelve hours before and after the boat is there. */
export function useTideAtEnd(points: readonly RoutePoint[], passage: Passage, isArrival: boolean) {
  const t = useText();
  const place = (isArrival ? points.at(-1) : points[0]) as RoutePoint;
  const timeMs = isArrival ? passage.arrivalMs : passage.departureMs;
  const keelM = useKeelM();
  const { tide, retry } = useTidePrediction(place, timeMs - AROUND_MS, timeMs + AROUND_MS);
  const end: PassageEnd = {
    lat: place.lat,
    lng: place.lng,
    isArrival,
    timeMs,
    name: place.name || t(isArrival ? texts.arrivalEnd : texts.departureEnd),
  };
  const summary = useMemo(
    () => (tide && tide !== 'waiting' && tide.predictions.length > 0 ? tideAtEnd(tide, timeMs, keelM) : null),
    [tide, timeMs, keelM],
  );
  return { end, tide, summary, keelM, retry };
}
export type EndTide = ReturnType<typeof useTideAtEnd>;

export const endName = ({ end }: Pick<EndTide, 'end'>, t: TextLookup, language: ContentLanguage) =>
  t(end.isArrival ? texts.arrival : texts.departure, {
    name: end.name,
    time: dayAndClockText(end.timeMs, language),
  });

const clock = (timeMs: number) => clockText(timeMs).slice(0, 5);

/** "Fri 25 Dec: HW 13:42 6.4 m · LW 19:50 1.2 m", for each day, in UTC. */
export function turnTexts({ turns }: TideAtEnd, t: TextLookup, language: ContentLanguage): string[] {
  const days = [...new Set(turns.map(({ timeMs }) => dayText(timeMs, language)))];
  return days.map((day) => {
    const turnsOfDay = turns.filter(({ timeMs }) => dayText(timeMs, language) === day);
    const heights = turnsOfDay.map(
      ({ timeMs, heightM, isHigh }) =>
        `${t(isHigh ? texts.high : texts.low)} ${clock(timeMs)} ${formatNumber(heightM, 1)} m`,
    );
    return `${day}${t(common.colon)} ${heights.join(' · ')}`;
  });
}

/** The height when the boat is there, as a list of one line; empty beyond the prediction. */
export const heightText = ({ heightM }: TideAtEnd, t: TextLookup): string[] =>
  heightM === null ? [] : [t(texts.atThatTime, { height: formatNumber(heightM, 1) })];

/**
 * The times when the tide is higher than the keel's depth plus a margin; empty where heights aren't relative to chart datum.
 */
export function windowText({ summary, keelM }: EndTide, t: TextLookup, language: ContentLanguage): string {
  if (!summary?.windows) return '';
  const dayAndClock = (timeMs: number) => `${dayText(timeMs, language)} ${clock(timeMs)}`;
  const windows = summary.windows.map(({ fromMs, toMs, unknownEnds }) => {
    const from = dayAndClock(fromMs);
    const to = dayAndClock(toMs);
    if (unknownEnds === 'both') return t(texts.always);
    if (unknownEnds === 'before') return t(texts.until, { to });
    if (unknownEnds === 'after') return t(texts.from, { from });
    const isOneDay = dayText(fromMs, language) === dayText(toMs, language);
    return `${from} → ${isOneDay ? clock(toMs) : to}`;
  });
  const level = formatNumber(Math.round(10 * (keelM + TIDE_SAFETY_MARGIN_M)) / 10);
  const title = t(texts.above, { level, keel: formatNumber(keelM) });
  return `${title}${t(common.colon)} ${windows.join(' · ') || t(texts.never)}`;
}

/** Names the tide station, which can be another harbour nearby. */
export function EndStation({ endTide: { tide } }: { endTide: EndTide }) {
  return tide && tide !== 'waiting' && tide.station ? <TideStationName station={tide.station} /> : null;
}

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
      {endTides.some(({ summary }) => summary?.windows) && <p className={kit.note}>{t(texts.addChart)}</p>}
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
    const { remark } = tide;
    const window = windowText(endTide, t, language);
    return (
      <>
        <EndStation endTide={endTide} />
        {remark && <Notice signal="warn">{t(remark)}</Notice>}
        <div>
          {[...turnTexts(summary, t, language), ...heightText(summary, t)].map((text) => (
            <div key={text}>{text}</div>
          ))}
        </div>
        {window ? <div>{window}</div> : <p className={kit.note}>{t(texts.otherDatum)}</p>}
      </>
    );
  };
  return (
    <div className={styles.end}>
      <b>{endName(endTide, t, language)}</b>
      <div>{content()}</div>
    </div>
  );
}
