import { Button, Slider } from '@mantine/core';
import { CloudSun, SquareDashedMousePointer, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { DAY_MS, HOUR_MS } from '../../common/utcTime';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { Fold } from '../core/kit/Fold';
import { keepFree } from '../core/kit/floating';
import { lazyView } from '../core/kit/lazyView';
import { Panel } from '../core/kit/Panel';
import { Chip, ChoiceChip } from '../core/kit/signals';
import { Tabs } from '../core/kit/Tabs';
import { common } from '../core/kit/texts';
import { useNow } from '../core/kit/useNow';
import { showTime, useShown, utcMidnight } from '../core/session/useShown';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { AreaChoice } from './AreaChoice';
import { ChoiceRow } from './ChoiceRow';
import { useForecastView } from './chart/useForecastView';
import { ForecastProblems, ForecastStatus } from './ForecastStatus';
import { useGribJob } from './grib/files/useGribJob';
import { useGribStack } from './grib/files/useGribStack';
import { GribJobStatus } from './grib/GribJobStatus';
import { GribProblems } from './grib/GribProblems';
import { modelComparison } from './models/comparisonTexts';
import { forecast, weather } from './texts';
import { RouteWeatherTimelinePanel } from './timeline/RouteWeatherTimelinePanel';
import { clockText, dayLabel, times } from './times';
import { ViewChoice } from './ViewChoice';
import styles from './weather.module.css';

const CurrentSourcesPanel = lazyView(
  async () => (await import('../ocean/currents/CurrentSourcesPanel')).CurrentSourcesPanel,
);
const ModelComparisonPanel = lazyView(
  async () => (await import('./models/ModelComparisonPanel')).ModelComparisonPanel,
);
const GribTab = lazyView(async () => (await import('./GribTab')).GribTab);

type Source = 'forecast' | 'grib';

/** Where the forecast on the chart comes from, and how it is drawn. */
export function WeatherPanel() {
  const t = useText();
  const gribFile = useGribStack((s) => s.gribFile);
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const hasArea = useForecastView((s) => s.area !== null);
  // Who switches the forecast on with nothing on the chart yet sees the first step. A start leaves the chart free.
  const [open, setOpen] = useState(() => useForecastView.getState().isPanelAskedFor && !gribFile && !hasArea);
  const [tab, setTab] = useState<Source>(gribFile ? 'grib' : 'forecast');
  useEffect(() => {
    if (gribFile) setTab('grib');
  }, [gribFile]);
  const { drawingArea, endDrawing, wantForecast } = useForecastView();
  const isGettingFile = useGribJob((s) => s.job.phase === 'busy');
  // An area that was drawn for a file stays empty only as long as the file is being got: it would look like a calm.
  const wantsForecast = open ? tab === 'forecast' : !isGettingFile;
  useEffect(() => {
    if (wantsForecast) wantForecast();
  }, [wantsForecast, wantForecast]);
  const close = () => {
    setOpen(false);
    useGribJob.getState().putAway(); // what the panel has told need not stand on the chart
  };
  if (drawingArea) {
    // The whole chart is free to draw on.
    return (
      <Button
        className={styles.folded}
        data-floats
        {...keepFree}
        leftSection={<SquareDashedMousePointer size={16} />}
        rightSection={<X size={16} aria-label={t(common.cancel)} />}
        onClick={endDrawing}
      >
        {t(weather.gribDrawing)}
      </Button>
    );
  }
  if (!open) {
    return (
      <>
        <Button
          className={styles.folded}
          data-floats
          {...keepFree}
          leftSection={<CloudSun size={16} />}
          onClick={() => setOpen(true)}
        >
          {t(forecast.title)}
          {gribFile && <Chip>GRIB</Chip>}
          {!gribFile && !hasArea && <span className={styles.hint}>{t(weather.forecastDrawHint)}</span>}
        </Button>
        <LooseProblems />
      </>
    );
  }
  return (
    <Panel title={t(forecast.title)} icon={CloudSun} onClose={close} inPlace folds tour="tour-forecast-panel">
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
          <>
            <GribTab />
            {gribFile && <RouteWeatherTimelinePanel waypoints={waypoints ?? []} />}
          </>
        )}
        <CurrentSourcesPanel />
        <Fold head={t(modelComparison.tab)}>
          <ModelComparisonPanel />
        </Fold>
      </div>
    </Panel>
  );
}

/** What the panel would say of the weather on the chart, while the panel isn't open. */
export function LooseProblems() {
  const gribFile = useGribStack((s) => s.gribFile);
  return (
    <div className={styles.looseProblems}>
      <GribJobStatus />
      {gribFile ? <GribProblems gribFile={gribFile} brief /> : <ForecastProblems brief />}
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
