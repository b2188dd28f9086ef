import { formatNumber } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';
import type { TextLookup } from '../core/i18n/texts';
import { clockText, dayAndClockText, dayText } from '../core/i18n/times';
import { common } from '../core/kit/texts';
import { tides } from '../ocean/oceanTexts';
import { stationText } from '../ocean/tides/stationText';
import { heightText } from '../ocean/tides/tideRange';
import { turnLines } from '../ocean/tides/turnLines';
import { tideTexts as texts } from './briefingTexts';
import { TIDE_SAFETY_MARGIN_M } from './tideAtEnd';
import type { EndTide } from './useTideAtEnd';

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
  if (windows === 'tideless') return t(texts.tideless);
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
interface TideLines {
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

/** Whether a height at one of the ends can be added to a charted depth, and makes a difference there. */
export const canAddChart = (endTides: readonly EndTide[]) =>
  endTides.some(({ summary }) => summary && summary.windows !== 'unknown' && summary.windows !== 'tideless');
