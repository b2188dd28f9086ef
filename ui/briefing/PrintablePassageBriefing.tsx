import { utcMs } from '../../common/utcTime';
import { formatDaysHoursMinutes } from '../core/i18n/durations';
import { formatLatLng, formatNumber } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { dayAndClockText, dayText, formatUpdatedAgo } from '../core/i18n/times';
import { AiMarkdownText } from '../core/kit/AiMarkdownText';
import { UNKNOWN } from '../core/kit/Figures';
import { PrintedDocument } from '../core/kit/PrintedDocument';
import { poiTypes } from '../harbours/harbourTexts';
import type { HarboursNearWay } from '../harbours/nearWay/useHarboursNearWay';
import type { Passage } from '../routing/passage/reckonPassage';
import { verdicts } from '../routing/texts';
import { shownVerdict, verdictInWords } from '../routing/words/verdictInWords';
import { useAlertThresholds } from '../weather/alertThresholds';
import {
  briefing,
  checklistTexts,
  legWeather,
  refugeTexts,
  printedTexts as texts,
  tideTexts,
} from './briefingTexts';
import { hoursOf, type PassageChecklistItem } from './checklist';
import { type LegWeatherSummary, riskOf } from './legWeather';
import { type BriefingFacts, plainBriefing, verdictText } from './plainBriefing';
import styles from './printed.module.css';
import { EndStation, type EndTide, endName, heightText, turnTexts, windowText } from './Tides';

interface PrintedBriefingProps {
  routeName: string;
  facts: BriefingFacts;
  forecastAtMs: number | null;
  /** A language model's. */
  narrative: string | null;
  /** There is a newer forecast than the one that it tells. */
  isOvertaken: boolean;
  ends: readonly EndTide[];
  near: HarboursNearWay;
  legs: readonly LegWeatherSummary[];
  items: readonly PassageChecklistItem[];
  onDone: () => void;
}

/** So many find room on two pages, the nearest to the way first. */
const MAX_REFUGES = 10;

/** The briefing for the chart table: read at arm's length, on a moving boat. */
export function PrintablePassageBriefing(props: PrintedBriefingProps) {
  const { routeName, facts, forecastAtMs, narrative, isOvertaken, ends, near, legs, items, onDone } = props;
  const t = useText();
  const language = useContentLanguage();
  const { passage, isPast, judged } = facts;
  const time = (ms: number) => dayAndClockText(ms, language);
  const advised = narrative ? verdictInWords(narrative) : null;
  const verdict = shownVerdict(judged.verdict, advised);
  const refuges = near.harbours ?? [];
  const nearest = [...refuges].sort((a, b) => a.offNm - b.offNm).slice(0, MAX_REFUGES);
  return (
    <PrintedDocument
      runningHead={t(texts.runningHead, { route: routeName, time: time(passage.departureMs) })}
      onDone={onDone}
    >
      <div className={styles.page}>
        <h1>
          {t(briefing.title)} · {routeName}
        </h1>
        <section className={styles.verdict} data-verdict={isPast ? undefined : verdict}>
          {!isPast && <strong>{t(verdicts[verdict])}</strong>}
          <div>
            <p>{verdict === judged.verdict ? verdictText(facts, language) : t(briefing.byModel)}</p>
            <p>
              <b>{t(briefing.leaving, { time: time(passage.departureMs) })}</b>
            </p>
            <p>
              {forecastAtMs === null
                ? t(texts.noForecast)
                : t(texts.forecastOf, { time: time(forecastAtMs), age: formatUpdatedAgo(forecastAtMs) })}
            </p>
          </div>
        </section>
        <p className={styles.small}>{t(texts.paper)}</p>
        <AiMarkdownText text={narrative ?? plainBriefing(facts, language)} />
        {isOvertaken && <p>{t(briefing.overtaken)}</p>}
        <p>{t(briefing.dangersOnChart)}</p>
        <LegTable legs={legs} passage={passage} />
        <section>
          <h2>{t(tideTexts.title)}</h2>
          {ends.map((end) => (
            <p key={String(end.end.isArrival)}>
              <b>{endName(end, t, language)}</b> <EndStation of={end} />
              <br />
              {(end.found
                ? [...turnTexts(end.found, t, language), ...heightText(end.found, t)]
                : [t(texts.tideUnknown)]
              ).map((text) => (
                <span key={text}>
                  {text}
                  <br />
                </span>
              ))}
              {windowText(end, t, language)}
            </p>
          ))}
          {ends.some(({ found }) => found?.windows) && (
            <p className={styles.small}>{t(tideTexts.addChart)}</p>
          )}
        </section>
        <section>
          <h2>{t(refugeTexts.title)}</h2>
          {nearest.length === 0 && <p>{t(refugeTexts.none)}</p>}
          {nearest.length > 0 && (
            <table>
              <thead>
                <tr>
                  <th>{t(refugeTexts.name)}</th>
                  <th>{t(refugeTexts.type)}</th>
                  <th>{t(refugeTexts.position)}</th>
                  <th>{t(refugeTexts.distance)}</th>
                  <th>{t(refugeTexts.bearing)}</th>
                </tr>
              </thead>
              <tbody>
                {refuges
                  .filter((refuge) => nearest.includes(refuge))
                  .map((refuge) => (
                    <tr key={refuge.id}>
                      <td>{refuge.name}</td>
                      <td>{t(poiTypes[refuge.kind])}</td>
                      <td>
                        {refuge.isApproximate && '~ '}
                        {formatLatLng(refuge.lat, refuge.lng, 2)}
                      </td>
                      <td>{formatNumber(refuge.offNm, 1)} nm</td>
                      <td>{refuge.bearing}°</td>
                    </tr>
                  ))}
              </tbody>
            </table>
          )}
          <p className={styles.small}>{nearest.length > 0 && t(refugeTexts.more)}</p>
        </section>
        <section>
          <h2>
            {t(checklistTexts.title)} · {formatDaysHoursMinutes(hoursOf(passage))}
          </h2>
          <ul className={styles.checklist}>
            {items.map(({ id, label, detail }) => (
              <li key={id}>
                {t(label)}
                {detail && ` (${t(detail.text, detail.values)})`}
              </li>
            ))}
          </ul>
        </section>
        <footer className={styles.small}>{t(texts.generated, { time: time(Date.now()) })}</footer>
      </div>
    </PrintedDocument>
  );
}

/** What the boat meets on each leg and day. */
function LegTable({ legs, passage }: { legs: readonly LegWeatherSummary[]; passage: Passage }) {
  const t = useText();
  const language = useContentLanguage();
  const limits = useAlertThresholds((s) => s.thresholds);
  const whole = (value: number | null, unit: string) =>
    value === null ? UNKNOWN : `${Math.round(value)} ${unit}`;
  const rows = legs.flatMap((leg) =>
    leg.days.flatMap(({ day, met }) => (met ? [{ leg, day, met, risk: riskOf(met, limits) }] : [])),
  );
  if (rows.length === 0) return null;
  const blind = passage.moments.find(({ weather }) => !weather.wind);
  return (
    <section>
      <h2>
        {t(legWeather.title)} · {t(legWeather.youMeet)}
      </h2>
      <table>
        <thead>
          <tr>
            <th>{t(legWeather.leg)}</th>
            <th>{t(legWeather.day)}</th>
            <th>{t(legWeather.wind)}</th>
            <th>{t(legWeather.gusts)}</th>
            <th>{t(legWeather.waves)}</th>
            <th>{t(legWeather.pressure)}</th>
            <th>{t(legWeather.risk)}</th>
          </tr>
        </thead>
        <tbody>
          {rows.map(({ leg, day, met, risk }) => (
            <tr key={`${leg.legIndex} ${day}`}>
              <td>
                {leg.from} → {leg.to}
              </td>
              <td>{dayText(utcMs(`${day}T00:00`), language)}</td>
              <td>{whole(met.windKn, 'kts')}</td>
              <td>{whole(met.gustKn, 'kts')}</td>
              <td>{met.wavesM === null ? UNKNOWN : `${formatNumber(met.wavesM, 1)} m`}</td>
              <td>{whole(met.pressureHpa, 'hPa')}</td>
              <td>{t(legWeather[risk])}</td>
            </tr>
          ))}
          {blind && (
            <tr>
              <td colSpan={7}>
                <b>{t(texts.noForecast)}</b>{' '}
                {t(texts.fromThen, { time: dayAndClockText(blind.timeMs, language) })}
              </td>
            </tr>
          )}
        </tbody>
      </table>
    </section>
  );
}
