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

const MOST_WAYPOINTS = 6;
const NO_WAYPOINTS: never[] = [];

/** Chooses what the chart shows of the coming months, and tells them along the route. */
export function SeasonalForecastPanel() {
  const t = useText();
  const { variable, forecast, state } = useSeasonal();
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
  const { month: chosen, isPublished, toCome } = useSeasonal();
  const isNight = useContext(RedNight) && !isHighContrastMap();
  const { variable, issue, months } = forecast;
  const shown = monthToShow(forecast, chosen, now);
  const ahead = useMemo(() => monthsAhead(forecast, now), [forecast, now]);
  const age = monthOfTime(now) - issue;
  const swatches = [
    [seasonalLegendColor(variable, 'below', isNight), VARIABLE_TEXTS[variable].below],
    [seasonalNormalSwatch(isNight), texts.usual],
    [seasonalLegendColor(variable, 'above', isNight), VARIABLE_TEXTS[variable].above],
  ] as const;
  if (shown === null)
    return <Empty>{t(texts.over, { month: monthText(months.at(-1) ?? 0, language) })}</Empty>;
  return (
    <>
      <Tabs
        level="boxes"
        label={t(texts.month)}
        selected={String(months[shown])}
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
      {!isPublished && toCome > 0 && <p className={kit.note}>{t(texts.finer, { count: toCome })}</p>}
      <AlongRoute forecast={forecast} months={ahead} shown={shown} isPublished={isPublished} />
    </>
  );
}

interface AlongRouteProps {
  forecast: SeasonalForecast;
  months: readonly number[];
  shown: number;
  isPublished: boolean;
}

function AlongRoute({ forecast, months, shown, isPublished }: AlongRouteProps) {
  const t = useText();
  const language = useContentLanguage();
  const route = useUserRoutes(activeRoute);
  const waypoints = useMemo(
    () => downsampleEvenly(route?.waypoints ?? NO_WAYPOINTS, MOST_WAYPOINTS),
    [route],
  );
  const isRoute = waypoints.length > 1;
  const answer = useAnswer(
    'openMeteoSeasonal',
    isRoute && !isPublished ? seasonalPath(waypoints) : null,
    SeasonalAnswer,
  );
  if (!isRoute) return <p className={kit.note}>{t(texts.needRoute)}</p>;
  if (answer?.phase === 'loading') return <Waiting>{t(texts.loading)}</Waiting>;
  const told = answer?.phase === 'ready' ? answer.value : null;
  if (answer && !told)
    return answer.phase === 'failed' && <Failed isOffline={answer.isOffline} title={t(answer.reason)} />;
  const { variable } = forecast;
  // The service tells each waypoint itself; its months can be of another issue than the chart's.
  const own = told ? { ...forecast, months: told.months, issue: told.months[0] ?? forecast.issue } : forecast;
  const columns = told
    ? months.flatMap((i) => {
        const same = told.months.indexOf(forecast.months[i] ?? 0);
        return same < 0 ? [] : [same];
      })
    : months;
  const rows = waypoints.map(({ lat, lng, name }, i) => ({
    lat,
    lng,
    name: name || `WPT ${i + 1}`,
    place: told
      ? { lat, lng, anomalies: told.points[i]?.[variable] ?? [] }
      : nearestSeasonalPlace(forecast, { lat, lng }),
  }));
  const text = (value: number | null | undefined) => (value == null ? UNKNOWN : signedText(value));
  return (
    <>
      <Section title={t(texts.alongRoute)} note={SEASONAL_UNITS[variable]}>
        <table className={styles.months}>
          <thead>
            <tr>
              <th scope="col">{t(texts.place)}</th>
              {columns.map((i) => (
                <th key={i} scope="col" data-chosen={own.months[i] === forecast.months[shown] || undefined}>
                  {shortMonthText(own.months[i] ?? 0, t)}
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
        id={`seasonal ${language} ${route?.id} ${variable} ${own.issue}`}
        title={t(texts.analysis)}
        request={() => seasonalRequest(own, columns, rows, language)}
      />
    </>
  );
}
