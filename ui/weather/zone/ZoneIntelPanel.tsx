/*
 * Shows a briefing on the chosen ocean zone, from the button that starts it to the finished text.
 * The state lives in a store that belongs to one mounted view; `Briefing` starts the work there
 * and draws whatever the store holds so far. Scores, forecast and harbours therefore don't wait
 * for the language model's text. When the store reports that it is offline, a summary built from
 * the same data is added, with its own list of dangers.
 */
import { Button } from '@mantine/core';
import { Brain, ChevronDown, ChevronUp, RefreshCw, Waves, Wind } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { HOUR_MS } from '../../../common/utcTime';
import { formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { MONTHS_ABBR } from '../../core/i18n/months';
import { type Text, useText } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { UNKNOWN } from '../../core/kit/Figures';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Age, Failed, Waiting } from '../../core/kit/phases';
import { Notice, type Signal } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { useNow } from '../../core/kit/useNow';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { useMonth } from '../../core/session/useMonth';
import { useZoneLocalizer } from '../../geo/climate/namedZones';
import { findZoneById, type OceanZone } from '../../geo/climate/oceanZones';
import { cycloneBasinAt, cycloneSeason } from '../../geo/climate/stormSeasons';
import { offlineSummary, zoneIntel as texts } from '../../geo/climate/texts';
import { useChosenZoneId } from '../../geo/climate/zoneChoice';
import type { MonthScore } from '../../geo/climate/zoneMonth';
import styles from '../../geo/climate/zonePanels.module.css';
import { useAlertThresholds } from '../alertThresholds';
import { weekAhead } from './weekAhead';
import { ZoneNearbyPois } from './ZoneNearbyPois';
import { anomalyTitles, buildOfflineZoneSummary, type OfflineZoneSummary, zoneDangers } from './zoneIntel';
import { createZoneIntel, type ZoneIntelPhase } from './zoneIntelStore';

/** Creates a briefing store for a view. When the view closes, the briefing is cancelled. */
export function useZoneIntel() {
  // The function is passed, not called, so React creates the store on the first render and keeps
  // it. Two open views thus have separate briefings.
  const [store] = useState(createZoneIntel);
  // The effect does nothing on mounting; it just returns the cleanup that clears the store.
  useEffect(() => () => store.getState().clear(), [store]);
  // Without a selector the view is subscribed to the whole state and renders again at every
  // change, also while the text grows.
  return useStore(store);
}

/**
 * Phases in which work is under way. Others, such as idle, done and error, give undefined, and
 * `Briefing` then shows no waiting line.
 */
const PHASE_TEXTS: Partial<Record<ZoneIntelPhase, Text>> = {
  gathering: texts.gathering,
  checking: texts.checking,
  analyzing: texts.analyzing,
};

/** Panel with a briefing on the chosen zone: climate, forecast, harbours and the language model's text. Started by a button. */
export function ZoneIntelPanel() {
  const zone = findZoneById(useChosenZoneId() ?? '');
  // The key makes React mount a new `Briefing` for another zone. That clears the old store and
  // returns the panel to its start button; without it, the previous zone's briefing would stay
  // under the new choice.
  return zone && <Briefing key={zone.id} zone={zone} />;
}

function Briefing({ zone }: { zone: OceanZone }) {
  const month = useMonth((s) => s.month);
  const t = useText();
  const language = useContentLanguage();
  const { phase, data, llmText, offline, error, analyze } = useZoneIntel();
  const [expanded, setExpanded] = useState(true);
  // Serves the first start, the refresh and the retry. Month and language are taken at the click,
  // so changing them later doesn't start a new briefing.
  const start = () => analyze(zone, month, language);
  const waiting = PHASE_TEXTS[phase];
  // Months count from 1 and the array from 0, so March (3) reads index 2. Undefined until there is
  // data, which also holds back the dangers.
  const climate = data?.zone.monthlyData[month - 1];
  // Icon and label are chosen together so that they can't disagree. `Fold` is capitalised because
  // JSX takes a lower-case name for an HTML element.
  const [Fold, fold] = expanded ? [ChevronUp, common.fold] : [ChevronDown, common.unfold];
  // Most sections depend on the data and not on the phase, so they also show while the text is
  // being written. The separate list of dangers is left out offline, because the offline summary
  // brings its own and they would appear twice.
  return (
    <>
      <div className={`${kit.titleLine} ${styles.head}`}>
        <Brain size={16} aria-hidden />
        <h2>{t(texts.title)}</h2>
        {phase === 'done' && <IconButton icon={RefreshCw} label={t(texts.refresh)} onClick={start} />}
        <IconButton
          icon={Fold}
          label={t(fold)}
          aria-expanded={expanded}
          onClick={() => setExpanded(!expanded)}
        />
      </div>
      {expanded && (
        <>
          {phase === 'idle' && (
            <Button fullWidth variant="filled" onClick={start}>
              {t(texts.generate)}
            </Button>
          )}
          {waiting && <Waiting lines={data ? 0 : 3}>{t(waiting)}</Waiting>}
          {data && <ZoneMonthScores zone={data.zone} scores={data.bestMonthsAnalysis} month={month} />}
          {climate && !offline && (
            <Dangers
              dangers={[
                ...zoneDangers(data.zone, climate, language),
                ...anomalyTitles(data).map((title) => t(title)),
              ]}
            />
          )}
          {data && <WeekAhead forecast={data.forecast} />}
          {data && <ZoneNearbyPois entries={data.nearbyPOIs} />}
          {llmText && <AiBriefing text={llmText} writing={phase === 'analyzing'} />}
          {data && offline && <ZoneOfflineSummary summary={buildOfflineZoneSummary(data, language)} />}
          {phase === 'error' && (
            <Failed title={t(texts.failed)} onRetry={start}>
              {error && t(error)}
            </Failed>
          )}
        </>
      )}
    </>
  );
}

/**
 * The bounds are inclusive and tested from the top: 80 is light green, 79 and 60 are darker green,
 * 59 and 40 amber, 39 red.
 */
function scoreColour(score: number): string {
  if (score >= 80) return '#4ade80';
  if (score >= 60) return '#16a34a';
  return score >= 40 ? '#fbbf24' : '#f87171';
}

interface ZoneMonthScoresProps {
  zone: OceanZone;
  scores: readonly MonthScore[];
  /** The highlighted month, 1 to 12. */
  month: number;
}

/** Bars with the score of each month for a passage. */
export function ZoneMonthScores({ zone, scores, month }: ZoneMonthScoresProps) {
  const t = useText();
  const localize = useZoneLocalizer();
  // Sorts a copy, since `sort` works in place and the scores belong to the caller. The bars then
  // run through the calendar whatever order the scores came in.
  const year = [...scores].sort((a, b) => a.month - b.month);
  return (
    <Section title={t(texts.monthlyScores)} note={localize(zone).name}>
      <div className={styles.scores}>
        {year.map((scored) => {
          const name = t(MONTHS_ABBR[scored.month - 1] ?? ['', '']);
          // Pixels, 0.4 for a point: a score of 100 gives 40 and 50 gives 20. The minimum of 2
          // keeps a bar visible for scores below 5.
          const height = Math.max(2, scored.score * 0.4);
          // Asked anew for each month, as the answer depends on the season as well as the place. A
          // basin adds a second line to the tooltip, which is why the reason starts with a line
          // break.
          const basin = cycloneBasinAt(zone.lat, zone.lng, scored.month);
          const reason = basin ? `\n${t(cycloneSeason(basin))}` : '';
          return (
            <Tooltip key={scored.month} content={`${name}: ${scored.score}/100${reason}`} position="top">
              <div
                role="img"
                aria-label={`${name}: ${scored.score}/100`}
                data-current={scored.month === month || undefined}
              >
                <span style={{ height, background: scoreColour(scored.score) }} />
                {name}
              </div>
            </Tooltip>
          );
        })}
      </div>
    </Section>
  );
}

interface FigureProps {
  /** Null if unknown. */
  value: number | null | undefined;
  /** Its limits for a warning and for danger. */
  limits: readonly [warn: number, danger: number];
  /**
   * The text to show for a known value. It is separate from `value`, which just decides the
   * colour, so the two may be different quantities.
   */
  children: string;
}

/**
 * A limit itself still belongs to the milder level: with limits of 20 and 30, a value of 20 is
 * good, 30 a warning and 30.5 danger. Zero counts as known; null and undefined don't.
 */
function Figure({ value, limits: [warn, danger], children }: FigureProps) {
  if (value == null) return <td style={{ color: 'var(--soft)' }}>{UNKNOWN}</td>;
  const signal: Signal = value > danger ? 'danger' : value > warn ? 'warn' : 'good';
  return <td style={{ color: `var(--${signal})` }}>{children}</td>;
}

function WeekAhead({ forecast }: { forecast: ForecastPoint | null }) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(HOUR_MS);
  const limits = useAlertThresholds((s) => s.thresholds);
  // This return has to stay below the hooks, which React needs in the same order on every render.
  if (!forecast || forecast.days.length === 0)
    return <Section title={t(texts.forecast7d)}>{t(offlineSummary.noForecast)}</Section>;
  // Whole hours, rounded down: after 59 minutes this is 0 and no age is shown, after 90 minutes it
  // is 1.
  const hours = Math.floor((Date.now() - forecast.fetchedAt) / HOUR_MS);
  // Cuts the date as text, so no time zone can shift the day. A date ending in 03-09 becomes 09/03
  // in French and 03-09 otherwise.
  const dayAndMonth = (date: string) =>
    language === 'fr' ? `${date.slice(8)}/${date.slice(5, 7)}` : date.slice(5);
  const days = weekAhead(forecast, now, limits);
  // The wind row prints the highest wind speed but takes its colour from the gusts where they are
  // known: 18 knots with gusts of 32 appears as 18 in the danger colour. The wave row is dropped
  // when there is no marine data; a single day without a wave height shows the sign for unknown,
  // not the fallback 0.
  return (
    <Section title={t(texts.forecast7d)} note={hours > 0 && <Age>{t(texts.hoursOld, { hours })}</Age>}>
      <table className={styles.week}>
        <tbody>
          <tr>
            <th>UTC</th>
            {days.map(({ date }) => (
              <th key={date}>{dayAndMonth(date)}</th>
            ))}
          </tr>
          <tr>
            <th>
              <Wind size={16} aria-label={t(weatherNames.wind)} /> kts
            </th>
            {days.map(({ date, wind }) => (
              <Figure key={date} value={wind?.maxWindGust ?? wind?.maxWindSpeed} limits={[20, 30]}>
                {String(Math.round(wind?.maxWindSpeed ?? 0))}
              </Figure>
            ))}
          </tr>
          {forecast.marine.length > 0 && (
            <tr>
              <th>
                <Waves size={16} aria-label={t(weatherNames.waves)} />
              </th>
              {days.map(({ date, highestM }) => (
                <Figure key={date} value={highestM} limits={[2, 3]}>
                  {formatWithUnit(highestM ?? 0, 'm', 1)}
                </Figure>
              ))}
            </tr>
          )}
        </tbody>
      </table>
    </Section>
  );
}

function AiBriefing({ text, writing }: { text: string; writing: boolean }) {
  const t = useText();
  const textBox = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: follows the text as it grows
  useEffect(() => {
    // The browser caps the position at the lowest possible one, so setting the full height scrolls
    // to the very end.
    if (textBox.current) textBox.current.scrollTop = textBox.current.scrollHeight;
  }, [text]);
  return (
    <Section title={t(texts.aiAnalysis)}>
      <div ref={textBox} className={styles.briefing}>
        <AiMarkdownText text={text} />
        {writing && <span className={styles.cursor} />}
      </div>
    </Section>
  );
}

function Dangers({ dangers }: { dangers: readonly string[] }) {
  const t = useText();
  // An empty list renders nothing, so callers can pass their list without checking it.
  return (
    dangers.length > 0 && (
      <div className={styles.dangers}>
        <Notice signal="danger" title={t(texts.dangers)}>
          {dangers.map((danger) => (
            <div key={danger}>{danger}</div>
          ))}
        </Notice>
      </div>
    )
  );
}

/** The briefing that is written without a language model. */
export function ZoneOfflineSummary({ summary }: { summary: OfflineZoneSummary }) {
  // Just the titles are translated here. The summary's strings are shown as they come, so their
  // language is settled when the summary is built.
  const t = useText();
  return (
    <>
      <Section title={t(texts.climate)}>{summary.climateSummary}</Section>
      <Dangers dangers={summary.dangers} />
      <Section title={t(texts.bestWindow)}>{summary.bestWindow}</Section>
      <Section title={t(texts.trend)}>{summary.recentTrend}</Section>
      <Section title={t(offlineSummary.nearby)}>{summary.poisSummary}</Section>
    </>
  );
}
