import { Slider } from '@mantine/core';
import { useEffect, useState } from 'react';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { Fold } from '../core/kit/Fold';
import { lazyView } from '../core/kit/lazyView';
import { ChoiceChip } from '../core/kit/signals';
import { Tabs } from '../core/kit/Tabs';
import { useNow } from '../core/kit/useNow';
import { showTime, useShown, utcMidnight } from '../core/session/useShown';
import { AreaChoice } from './AreaChoice';
import { ChoiceRow } from './ChoiceRow';
import { useForecastView } from './chart/useForecastView';
import { ForecastStatus } from './ForecastStatus';
import { useGribJob } from './grib/files/useGribJob';
import { useGribStack } from './grib/files/useGribStack';
import { modelComparison } from './models/comparisonTexts';
import { forecast, weather } from './texts';
import { clockText, dayLabel, times } from './times';
import { ViewChoice } from './ViewChoice';
import styles from './weather.module.css';

const CurrentSourcesPanel = lazyView(
  async () => (await import('../ocean/currents/CurrentSourcesPanel')).CurrentSourcesPanel,
);
const ModelComparisonPanel = lazyView(
  async () => (await import('./models/ModelComparisonPanel')).ModelComparisonPanel,
);
const RouteWeatherTimelinePanel = lazyView(
  async () => (await import('./timeline/RouteWeatherTimelinePanel')).RouteWeatherTimelinePanel,
);
const GribTab = lazyView(async () => (await import('./GribTab')).GribTab);

type Source = 'forecast' | 'grib';

/** Where the forecast on the chart comes from, and how it is drawn. */
export function WeatherPanel() {
  const t = useText();
  const gribFile = useGribStack((s) => s.gribFile);
  const [tab, setTab] = useState<Source>(gribFile ? 'grib' : 'forecast');
  useEffect(() => {
    if (gribFile) setTab('grib');
  }, [gribFile]);
  const wantForecast = useForecastView((s) => s.wantForecast);
  useEffect(() => {
    if (tab === 'forecast') wantForecast();
    // What the panel has told need not stand on the chart.
    return useGribJob.getState().putAway;
  }, [tab, wantForecast]);
  return (
    <div className={styles.rows}>
      <Tabs
        level="boxes"
        label={t(forecast.title)}
        selected={tab}
        onSelect={setTab}
        tabs={[
          { id: 'forecast', label: t(weather.forecastTab) },
          { id: 'grib', label: t(weather.gribTab) },
        ]}
      />
      {tab === 'forecast' ? (
        <>
          <AreaChoice />
          <ViewChoice />
          <DayAndHour />
          <ForecastStatus />
        </>
      ) : (
        <GribTab />
      )}
      <RouteWeatherTimelinePanel />
      <CurrentSourcesPanel />
      <Fold head={t(modelComparison.tab)}>
        <ModelComparisonPanel />
      </Fold>
    </div>
  );
}

const MINUTE_MS = 60_000;

/** After the day's hours the slider has one more place, for the whole day. */
const ALL_DAY = 24;

function DayAndHour() {
  const t = useText();
  const language = useContentLanguage();
  const { at, span, today } = useShown();
  const now = useNow(MINUTE_MS);
  const midnight = utcMidnight(at);
  const chosen = span === 'day' ? ALL_DAY : Math.floor((at - midnight) / HOUR_MS);
  const hour = chosen === ALL_DAY ? t(times.allDay) : clockText(at);
  return (
    <>
      <ChoiceRow label={t(weather.day)}>
        {[0, 1, 2, 3, 4, 5, 6].map((day) => {
          const dayMs = today + day * DAY_MS;
          return (
            <ChoiceChip
              key={day}
              chosen={dayMs === midnight}
              onChoose={() => (day === 0 ? showTime(Date.now()) : showTime(dayMs, 'day'))}
            >
              {dayLabel(dayMs, now, language)}
            </ChoiceChip>
          );
        })}
      </ChoiceRow>
      <ChoiceRow label={t(weather.hour)}>
        <Slider
          className={styles.hour}
          thumbLabel={t(weather.hour)}
          label={null}
          min={0}
          max={ALL_DAY}
          value={chosen}
          onChange={(value) =>
            value === ALL_DAY ? showTime(midnight, 'day') : showTime(midnight + value * HOUR_MS)
          }
        />
        <b>{hour}</b>
      </ChoiceRow>
    </>
  );
}
