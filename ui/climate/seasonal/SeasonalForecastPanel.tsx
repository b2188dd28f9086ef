/*
 * Lets the user choose the variable and month of the seasonal forecast on the chart, and tabulates
 * the coming months along the active route. The panel doesn't load the chart's forecast: it reads
 * it from the `useSeasonal` store, which the map layer's loads fill, and writes the choices back
 * there. The store keeps the chosen month as a month number, whereas `shownMonth`, `ahead` and the
 * table's columns are indices into a list of months, so the two must not be mixed. The route table
 * makes a request of its own unless a published file already has the whole forecast.
 */
import { useContext, useMemo } from 'react';
import { DAY_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { Tabs } from '../../core/kit/Tabs';
import { useNow } from '../../core/kit/useNow';
import { isHighContrastMap } from '../../core/map/colourScales';
import { RedNight } from '../../core/map/useLightChart';
import { useAnswer } from '../../core/net/useAnswer';
import { nameOfWaypoint } from '../../planning/routes/alongRoute';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from '../climate.module.css';
import { monthText, shortMonthText, signedText } from '../climateWords';
import {
  downsampleEvenly,
  monthOfTime,
  monthsAhead,
  monthToShow,
  nearestSeasonalPlace,
  SEASONAL_UNITS,
  SEASONAL_VARIABLES,
  SeasonalAnswer,
  type SeasonalForecast,
  seasonalPath,
} from './seasonal';
import { seasonalRequest } from './seasonalBriefing';
import { seasonalLegendColor, seasonalNormalSwatch } from './seasonalColours';
import { seasonal as texts } from './seasonalTexts';
import { useSeasonal } from './useSeasonal';
import { VARIABLE_TEXTS } from './variableNames';

/**
 * Limits both the rows of the table and the places asked for in one request.
 */
const MAX_WAYPOINTS = 6;
const NO_WAYPOINTS: never[] = [];

/** Panel: chooses the variable and the month that the chart shows, and lists the months along the active route. */
export function SeasonalForecastPanel() {
  const t = useText();
  const { variable, forecast, state } = useSeasonal();
  // A new variable clears the forecast and the state in the same update. Otherwise the months of
  // the old variable, or its failure, would stand below the new tab. A forecast is tested before a
  // failure, so months already loaded stay visible when a later load fails.
  return (
    <div className={kit.stack}>
      <Tabs
        level="boxes"
        label={t(texts.variable)}
        selected={variable}
        onSelect={(next) =>
          useSeasonal.setState({ variable: next, forecast: null, state: { phase: 'loading' } })
        }
        tabs={SEASONAL_VARIABLES.map((id) => ({
          id,
          label: t(VARIABLE_TEXTS[id].label),
          tooltip: t(VARIABLE_TEXTS[id].description),
        }))}
      />
      {forecast ? (
        <Months forecast={forecast} />
      ) : state.phase === 'failed' ? (
        <Failed isOffline={state.isOffline} title={t(state.reason)} />
      ) : (
        <Waiting>{t(texts.loading)}</Waiting>
      )}
    </div>
  );
}

function Months({ forecast }: { forecast: SeasonalForecast }) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(DAY_MS);
  // `isPublished`: a ready-made file has the whole forecast. Without one the places on the chart are fetched bit by bit.
  const { month: chosenMonth, isPublished, missingPlaces } = useSeasonal();
  // The high-contrast map takes precedence: with it the swatches don't use the night colours, even
  // in red night.
  const isNight = useContext(RedNight) && !isHighContrastMap();
  const { variable, issue, months } = forecast;
  // An index into `months`, or null when the forecast has no month left to show.
  const shownMonth = monthToShow(forecast, chosenMonth, now);
  const ahead = useMemo(() => monthsAhead(forecast, now), [forecast, now]);
  // Counts calendar months and not days: an issue of November read in January has the age 2, and
  // one of the current month 0.
  const age = monthOfTime(now) - issue;
  // The `below` swatch gets `data-less` by comparing its name, so that text must differ from the
  // other two.
  const swatches = [
    [seasonalLegendColor(variable, 'below', isNight), VARIABLE_TEXTS[variable].below],
    [seasonalNormalSwatch(isNight), texts.usual],
    [seasonalLegendColor(variable, 'above', isNight), VARIABLE_TEXTS[variable].above],
  ] as const;
  // Stands after the hooks, which have to run in the same order on every render.
  if (shownMonth === null)
    return <Empty>{t(texts.over, { month: monthText(months.at(-1) ?? 0, language) })}</Empty>;
  // The tabs use month numbers as ids because an index changes its meaning with the issue: index 1
  // is December in a forecast from November, but January in one from December.
  return (
    <>
      <Tabs
        level="boxes"
        label={t(texts.month)}
        selected={String(months[shownMonth])}
        onSelect={(month) => useSeasonal.setState({ month: Number(month) })}
        tabs={ahead.map((i) => ({
          id: String(months[i]),
          label: monthText(months[i] ?? 0, language),
          short: shortMonthText(months[i] ?? 0, t),
        }))}
      />
      <div className={styles.swatches}>
        {swatches.map(([colour, name]) => (
          <span key={t(name)}>
            <i
              style={{ background: colour }}
              data-less={name === VARIABLE_TEXTS[variable].below || undefined}
            />{' '}
            {t(name)}
          </span>
        ))}
      </div>
      <p className={kit.note}>
        {t(texts.issued, {
          month: monthText(issue, language),
          age: { text: age > 0 ? texts.monthsOld : texts.thisMonth, values: { count: age } },
        })}
        . {t(isPublished ? texts.sourceFile : texts.source)}
      </p>
      {!isPublished && missingPlaces > 0 && (
        <p className={kit.note}>{t(texts.finer, { count: missingPlaces })}</p>
      )}
      <AlongRoute forecast={forecast} months={ahead} shownMonth={shownMonth} isPublished={isPublished} />
    </>
  );
}

interface AlongRouteProps {
  forecast: SeasonalForecast;
  /**
   * Indices into `forecast.months` of the months still ahead.
   */
  months: readonly number[];
  /**
   * Also an index into `forecast.months`, and not a position in `months`: with `months` 2, 3, 4
   * the first tab has `shownMonth` 2.
   */
  shownMonth: number;
  /** The forecast is from a ready-made file, and not from the weather service. */
  isPublished: boolean;
}

/**
 * Fills the table from one of two sources. With a published file each waypoint takes the values of
 * the nearest place in the forecast; without one the service is asked for the waypoints
 * themselves. `routeForecast`, `columns` and `rows` are built so that an index in `columns` fits
 * the months and the anomalies of whichever source is used.
 */
function AlongRoute({ forecast, months, shownMonth, isPublished }: AlongRouteProps) {
  const t = useText();
  const language = useContentLanguage();
  const route = useUserRoutes(activeRoute);
  const waypoints = useMemo(() => {
    const all = route?.waypoints ?? NO_WAYPOINTS;
    // Names are given before the list is thinned out, because `nameOfWaypoint` needs the whole
    // route and the position in it.
    return downsampleEvenly(
      all.map((waypoint, i) => ({ ...waypoint, name: nameOfWaypoint(all, i) })),
      MAX_WAYPOINTS,
    );
  }, [route]);
  const isRoute = waypoints.length > 1;
  // As a hook this must run even when there is nothing to ask for; the path is then null. The
  // missing answer later selects the chart's forecast as the source.
  const answer = useAnswer(
    'openMeteoSeasonal',
    isRoute && !isPublished ? seasonalPath(waypoints) : null,
    SeasonalAnswer,
  );
  if (!isRoute) return <p className={kit.note}>{t(texts.needRoute)}</p>;
  if (answer?.phase === 'loading') return <Waiting>{t(texts.loading)}</Waiting>;
  const routeAnswer = answer?.phase === 'ready' ? answer.value : null;
  // Stops here if a request was made but gave no value. Going on would fill the table from the
  // chart's places as if they were the waypoints.
  if (answer && !routeAnswer)
    return answer.phase === 'failed' && <Failed isOffline={answer.isOffline} title={t(answer.reason)} />;
  const { variable } = forecast;
  // The service returns values for the waypoints themselves. They can belong to another issue of the forecast than the chart's.
  const routeForecast = routeAnswer
    ? { ...forecast, months: routeAnswer.months, issue: routeAnswer.months[0] ?? forecast.issue }
    : forecast;
  // The table has the same months as the chart. In the service's answer they can have other indices, or be missing.
  const columns = routeAnswer
    ? months.flatMap((i) => {
        // Matches by month number. If the chart's months begin in November and the answer's in
        // December, the chart's index 1 becomes 0, and November is left out instead of getting the
        // values of December.
        const index = routeAnswer.months.indexOf(forecast.months[i] ?? 0);
        return index < 0 ? [] : [index];
      })
    : months;
  // The points of the answer are taken by position, so `waypoints` must be the same list, in the
  // same order, as in the request. A point that is missing gives an empty row of unknown values.
  const rows = waypoints.map(({ lat, lng, name }, i) => ({
    lat,
    lng,
    name,
    place: routeAnswer
      ? { lat, lng, anomalies: routeAnswer.points[i]?.[variable] ?? [] }
      : nearestSeasonalPlace(forecast, { lat, lng }),
  }));
  // `==` also catches undefined, for a place or month without a value. An anomaly of 0 is still
  // written as a number.
  const text = (value: number | null | undefined) => (value == null ? UNKNOWN : signedText(value));
  // The chosen column is found by month number, as `columns` can index another list than
  // `shownMonth` does. The `key` starts the analysis afresh for another route or variable.
  return (
    <>
      <Section title={t(texts.alongRoute)} note={SEASONAL_UNITS[variable]}>
        <table className={styles.months}>
          <thead>
            <tr>
              <th scope="col">{t(texts.place)}</th>
              {columns.map((i) => (
                <th
                  key={i}
                  scope="col"
                  data-chosen={routeForecast.months[i] === forecast.months[shownMonth] || undefined}
                >
                  {shortMonthText(routeForecast.months[i] ?? 0, t)}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map(({ name, place }, row) => (
              <tr key={row}>
                <th scope="row">{name}</th>
                {columns.map((i) => (
                  <td key={i}>{text(place?.anomalies[i])}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </Section>
      <AiAnalysis
        key={`${route?.id} ${variable}`}
        id={`seasonal ${language} ${route?.id} ${variable} ${routeForecast.issue}`}
        title={t(texts.analysis)}
        request={() => seasonalRequest(routeForecast, columns, rows, language)}
      />
    </>
  );
}
