/*
 * Lays out the briefing for paper from values that the caller has already worked out, so it starts
 * no search for harbours or tides of its own. The head component passes each section its part of
 * the props, and the sections look up language and texts themselves. Missing data is stated in
 * words or with the sign for unknown, since a reader of the paper can't look further.
 * PrintedDocument gets onDone from the caller, who then takes the document away.
 */
import { openingsOn } from '../../common/land/openings';
import { utcMs } from '../../common/utcTime';
import { formatDaysHoursMinutes } from '../core/i18n/durations';
import { formatLatLng, formatNumber } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { dayAndClockText, dayText, formatUpdatedAgo } from '../core/i18n/times';
import { AiMarkdownText } from '../core/kit/AiMarkdownText';
import { UNKNOWN } from '../core/kit/Figures';
import { PrintedDocument } from '../core/kit/PrintedDocument';
import { NoMapAnswer } from '../geo/ways/NoMapAnswer';
import { place, poiTypes } from '../harbours/harbourTexts';
import { openingText } from '../planning/passage/dangerTexts';
import type { RoutePoint } from '../planning/routes/alongRoute';
import { fromTo } from '../planning/routes/fromTo';
import type { Passage } from '../routing/passage/simulatePassage';
import { passageStart } from '../routing/passage/startTexts';
import { uncheckedDangers } from '../routing/passage/uncheckedDangers';
import { verdicts } from '../routing/texts';
import { courseText } from '../routing/timeline/courseText';
import { limitsAt, useAlertThresholds } from '../weather/alertThresholds';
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
import { type BriefingFacts, plainBriefingOnPaper, startText, verdictText } from './plainBriefing';
import styles from './printed.module.css';
import { TideLine } from './Tides';
import { canAddChart, endName, tideLines } from './tideLines';
import type { Refuges } from './useBriefing';
import type { EndTide } from './useTideAtEnd';

interface PrintedBriefingProps {
  routeName: string;
  facts: BriefingFacts;
  /** Those of the route. */
  waypoints: readonly RoutePoint[];
  /**
   * Null if there is no forecast; the verdict then says so instead of giving a time and an age.
   */
  forecastAtMs: number | null;
  /** The language model's text, if any. */
  narrative: string | null;
  /** Lines that name the waypoints whose position may be wrong. */
  doubts: readonly string[];
  /** A forecast has arrived since the narrative was written. */
  hasNewerForecast: boolean;
  /**
   * One entry for each end that still matters: under way the caller leaves out the departure.
   */
  tides: readonly EndTide[];
  /**
   * Its harbours may be missing, which is printed differently from an empty list.
   */
  refuges: Refuges;
  legs: readonly LegWeatherSummary[];
  checklist: readonly PassageChecklistItem[];
  onDone: () => void;
}

/** The briefing on two pages for the chart table, to be read at arm's length on a moving boat. */
export function PrintablePassageBriefing(props: PrintedBriefingProps) {
  // A null narrative is replaced by plain sentences from the same facts, so the page is never
  // without the briefing in words.
  const { routeName, facts, forecastAtMs, narrative, hasNewerForecast } = props;
  const t = useText();
  const language = useContentLanguage();
  // The openings below are gathered from the sailed ways of all legs together and printed as one
  // line. Those of the kind inLowSea are taken out.
  const { passage } = facts;
  // The verdict tells the bars.
  const openings = openingsOn(passage.legs.flatMap(({ sailed }) => sailed)).filter(
    ({ opens }) => opens !== 'inLowSea',
  );
  const timeText = (timeMs: number) => dayAndClockText(timeMs, language);
  return (
    <PrintedDocument
      runningHead={t(texts.runningHead, { route: routeName, time: timeText(passage.departureMs) })}
      onDone={props.onDone}
    >
      <div className={styles.page}>
        <h1>
          {t(briefing.title)} · {routeName}
        </h1>
        <PrintedVerdict facts={facts} waypoints={props.waypoints} forecastAtMs={forecastAtMs} />
        <p className={styles.small}>{t(texts.paper)}</p>
        <AiMarkdownText text={narrative ?? plainBriefingOnPaper(facts, language)} />
        {hasNewerForecast && <p>{t(briefing.overtaken)}</p>}
        {openings.length > 0 && <p>{openings.map((opening) => openingText(opening, t)).join(' · ')}</p>}
        <p>{uncheckedDangers(facts.passage, language)}</p>
        {props.doubts.map((line) => (
          <p key={line}>{line}</p>
        ))}
        <PrintedLegs legs={props.legs} passage={passage} />
        <PrintedTides tides={props.tides} />
        <PrintedRefuges refuges={props.refuges} />
        <PrintedChecklist items={props.checklist} hours={hoursOf(passage)} />
        <footer className={styles.small}>{t(texts.generated, { time: timeText(Date.now()) })}</footer>
      </div>
    </PrintedDocument>
  );
}

/**
 * The block at the top: the verdict as a word and a sentence, the start, and the age of the
 * forecast behind them.
 */
function PrintedVerdict({
  facts,
  waypoints,
  forecastAtMs,
}: Pick<PrintedBriefingProps, 'facts' | 'waypoints' | 'forecastAtMs'>) {
  const t = useText();
  const language = useContentLanguage();
  // For a past departure both the large word and the data-verdict attribute are left out, so
  // neither the text nor the styling shows a GO that no longer applies. The sentence from
  // verdictText is still printed.
  const { passage, isPast, judged } = facts;
  const timeText = (timeMs: number) => dayAndClockText(timeMs, language);
  return (
    <section className={styles.verdict} data-verdict={isPast ? undefined : judged.verdict}>
      {!isPast && <strong>{t(verdicts[judged.verdict])}</strong>}
      <div>
        <p>{verdictText(facts, language)}</p>
        <p>
          <b>{startText(passage, waypoints, language)}</b>
        </p>
        <p>
          {forecastAtMs === null
            ? t(texts.noForecast)
            : t(texts.forecastOf, { time: timeText(forecastAtMs), age: formatUpdatedAgo(forecastAtMs) })}
        </p>
        <NoMapAnswer ways={passage.legs.map(({ sailed }) => sailed)} />
      </div>
    </section>
  );
}

/** The legs with length, course and arrival, each above the worst weather that the boat meets there by day. */
function PrintedLegs({ legs, passage }: { legs: readonly LegWeatherSummary[]; passage: Passage }) {
  // All legs share one table so that their columns line up. Each leg is a body of its own, and the
  // note on the missing forecast closes the table.
  const t = useText();
  const language = useContentLanguage();
  // The first moment in the list without wind gives the time from which the table says there is no
  // forecast. With moments at 6, 12 and 18 h and no wind at 12 and 18, the row names 12 h. A
  // moment that lacks only the sea doesn't count.
  const firstUnknown = passage.moments.find(({ weather }) => !weather.wind);
  return (
    <section>
      <h2>
        {t(legWeather.title)} · {t(legWeather.youMeet)}
      </h2>
      <table>
        <thead>
          <tr>
            <th>{t(legWeather.day)}</th>
            <th>{t(legWeather.wind)}</th>
            <th>{t(legWeather.gusts)}</th>
            <th>{t(legWeather.waves)}</th>
            <th>{t(legWeather.pressure)}</th>
            <th>{t(legWeather.risk)}</th>
          </tr>
        </thead>
        {legs.map((leg) => (
          <PrintedLeg key={leg.legIndex} leg={leg} />
        ))}
        {firstUnknown && (
          <tbody>
            <tr>
              <td colSpan={6}>
                <b>{t(texts.noForecast)}</b>{' '}
                {t(texts.fromThen, { time: dayAndClockText(firstUnknown.timeMs, language) })}
              </td>
            </tr>
          </tbody>
        )}
      </table>
    </section>
  );
}

/**
 * A heading row for the leg, then a row for each day on which the boat meets weather there. Days
 * without met are skipped, so a leg can consist of its heading alone. The heading spans six
 * columns, as many as the table head has, so a new column means changing that number here and in
 * the row on the missing forecast.
 */
function PrintedLeg({ leg }: { leg: LegWeatherSummary }) {
  const t = useText();
  const language = useContentLanguage();
  // These are the limits as set. Before the risk is judged, limitsAt takes them together with the
  // leg's latitude, so the same wind can be rated differently on two legs. The result of riskOf is
  // used as a key of the texts and needs an entry there for each value.
  const limits = useAlertThresholds((s) => s.thresholds);
  // Null becomes the sign for unknown, while a real 0 prints as "0 kts". Here each cell carries
  // its unit, so 1012.6 becomes "1013 hPa".
  const rounded = (value: number | null, unit: string) =>
    value === null ? UNKNOWN : `${Math.round(value)} ${unit}`;
  const { from, to, distanceNm, coursesDeg, arrivalMs, lat, days } = leg;
  // Joined with dots in the heading. The filter there drops an empty course, so that no two dots
  // stand side by side.
  const facts = [
    `${formatNumber(distanceNm, 1)} NM`,
    courseText(coursesDeg, t),
    t(legWeather.arrivalAt, { time: dayAndClockText(arrivalMs, language) }),
  ];
  return (
    <tbody className={styles.leg}>
      <tr>
        <th colSpan={6} scope="rowgroup">
          {fromTo(from, to)} <span>· {facts.filter(Boolean).join(' · ')}</span>
        </th>
      </tr>
      {days.map(
        ({ day, met, isMetKnown }) =>
          met && (
            <tr key={day}>
              <td>{dayText(utcMs(`${day}T00:00`), language)}</td>
              <td>{rounded(met.windKn, 'kts')}</td>
              <td>{rounded(met.gustKn, 'kts')}</td>
              <td>{met.wavesM === null ? UNKNOWN : `${formatNumber(met.wavesM, 1)} m`}</td>
              <td>{rounded(met.pressureHpa, 'hPa')}</td>
              <td>{t(legWeather[riskOf(met, isMetKnown, limitsAt(limits, lat))])}</td>
            </tr>
          ),
      )}
    </tbody>
  );
}

/**
 * The heading says UTC once for all the lines below. Each end is keyed by isArrival, so the list
 * may hold at most one departure and one arrival.
 */
function PrintedTides({ tides }: { tides: readonly EndTide[] }) {
  const t = useText();
  const language = useContentLanguage();
  return (
    <section>
      <h2>{t(tideTexts.title)} · UTC</h2>
      {tides.map((endTide) => {
        // Without lines the end keeps its name and gets the sentence that the tide is unknown. The
        // model's prompt, in contrast, leaves such an end out.
        const lines = tideLines(endTide, t, language);
        return (
          <div key={String(endTide.end.isArrival)} className={styles.block}>
            <p>
              <b>{endName(endTide, t, language)}</b> {lines?.source}
            </p>
            {lines?.remark && (
              <p>
                <b>{lines.remark}</b>
              </p>
            )}
            {(lines?.heights ?? [t(texts.tideUnknown)]).map((line) => (
              <p key={line}>
                <TideLine text={line} />
              </p>
            ))}
          </div>
        );
      })}
      {canAddChart(tides) && <p className={styles.small}>{t(tideTexts.addChart)}</p>}
    </section>
  );
}

/** Maximum number of harbours of refuge that fit on the two pages. */
const MAX_REFUGES = 10;

/** The harbours nearest to the route, in sailing order. */
function PrintedRefuges({ refuges: { harbours, isExpected } }: { refuges: Refuges }) {
  // A missing list and an empty one both give no table, but the sentence differs: "unknown" for
  // the first and "none" for the second. If isExpected is set, a line about the plan comes before
  // either.
  const t = useText();
  // Sorting only decides which harbours are printed. With 12 of them, the two farthest from the
  // route drop out, and the table then filters the original list, so the other ten keep their
  // sailing order. toSorted works on a copy; sorting in place would change the caller's list and
  // lose that order. Of two at the same distance, the earlier one is preferred.
  const nearest = (harbours ?? []).toSorted((a, b) => a.offNm - b.offNm).slice(0, MAX_REFUGES);
  return (
    <section>
      <h2>{t(refugeTexts.title)}</h2>
      {isExpected && <p>{t(passageStart.fromPlan)}</p>}
      {nearest.length === 0 && <p>{t(harbours ? refugeTexts.none : texts.refugesUnknown)}</p>}
      {harbours && nearest.length > 0 && (
        <table className={styles.refuges}>
          <thead>
            <tr>
              <th>{t(refugeTexts.name)}</th>
              <th>{t(refugeTexts.type)}</th>
              <th>{t(refugeTexts.position)}</th>
              <th>{t(refugeTexts.distance)}</th>
              <th>{t(refugeTexts.bearing)}</th>
              <th>{t(refugeTexts.turnoff)}</th>
            </tr>
          </thead>
          <tbody>
            {harbours
              .filter((harbour) => nearest.includes(harbour))
              .map(({ id, name, kind, lat, lng, offNm, bearing, from, isApproximate, hasBar }) => (
                <tr key={id}>
                  <td>{name}</td>
                  <td>
                    {t(poiTypes[kind])}
                    {hasBar && (
                      <>
                        , <b>{t(place.breaks)}</b>
                      </>
                    )}
                  </td>
                  <td>
                    {isApproximate && '~ '}
                    {formatLatLng(lat, lng, 2)}
                  </td>
                  <td>{formatNumber(offNm, 1)} NM</td>
                  <td>{bearing}°</td>
                  <td>{formatLatLng(from.lat, from.lng, 2)}</td>
                </tr>
              ))}
          </tbody>
        </table>
      )}
      <p className={styles.small}>{nearest.length > 0 && t(refugeTexts.more)}</p>
    </section>
  );
}

/**
 * Prints each item in the given order, without categories. Ticks aren't passed in, so the paper
 * looks the same whatever has been ticked on screen.
 */
function PrintedChecklist({ items, hours }: { items: readonly PassageChecklistItem[]; hours: number }) {
  const t = useText();
  return (
    <section>
      <h2>
        {t(checklistTexts.title)} · {formatDaysHoursMinutes(hours)}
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
  );
}
