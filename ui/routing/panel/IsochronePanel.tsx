import { Button } from '@mantine/core';
import { Compass } from 'lucide-react';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { pathLengthNm } from '../../../common/sphere';
import { formatEtaHours } from '../../core/i18n/durations';
import { formatCount } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import { ChoiceChip, Notice } from '../../core/kit/signals';
import { Tabs } from '../../core/kit/Tabs';
import { useKeptScroll } from '../../core/kit/useKeptScroll';
import { useNow } from '../../core/kit/useNow';
import { setOverlay } from '../../core/session/overlays';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import { NoRoute } from '../../planning/routes/NoRoute';
import { departure } from '../../planning/routes/routeTexts';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { activeRoute, useHasArrived, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { DepartureWindows } from '../departures/DepartureWindows';
import { formatUtcSlotLabel } from '../departures/departureTimes';
import { MOTORING_FLOOR_KTS } from '../isochroneConfig';
import { LimitsLine } from '../limits/LimitsEditor';
import { DepartureField } from '../passage/DepartureField';
import { StartOfRun } from '../passage/PassageStart';
import { useIsUnderWay } from '../passage/useWayAhead';
import { isForecastOnBoard, weatherSourceFor } from '../passageWeather';
import { DeparturePlannerPanel } from '../planner/DeparturePlannerPanel';
import { useDeparturePlanner } from '../planner/useDeparturePlanner';
import { PolarNote } from '../polar/PolarNote';
import { speedsKey } from '../polar/polar';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import styles from '../routing.module.css';
import { isochrone as texts } from '../texts';
import { isFirstPassage, type RoutingStatus, useIsochroneRouting } from '../useIsochroneRouting';
import { OBJECTIVE_ICONS, OBJECTIVES } from './objectives';
import { ParetoTab } from './ParetoTab';
import { RoutingResults } from './RoutingResults';
import { RunHistory } from './RunHistory';
import { RunStatus } from './RunStatus';

type TabId = 'config' | 'results' | 'pareto' | 'windows' | 'planner';

/** The routing tab: configuration, results, route variants, departures and departure planner. */
export function IsochronePanel() {
  const t = useText();
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const hasArrived = useHasArrived();
  const result = useIsochroneRouting((s) => s.result);
  const [tab, setTab] = useState<TabId>('config');
  const hasPlan = useDeparturePlanner((s) => s.plan !== null);
  const error = useIsochroneRouting((s) => s.error);
  const isSearching = useIsochroneRouting((s) => s.isSearching);
  const isPreviousResult = result !== null && (error !== null || isSearching);
  const route = result?.optimizedRoute;
  const lastResult = useIsochroneRouting((s) => s.lastResult);
  const isReplanned = result !== null && lastResult?.optimizedRoute !== route;
  const drawn = lastResult ?? result;
  useEffect(() => {
    if (route) setTab('results');
  }, [route]);
  if (!waypoints || hasArrived) return <NoRoute />;
  const hasWindows = (result?.departureWindows?.length ?? 0) > 0;
  const shownTab = tab === 'windows' && !hasWindows ? 'config' : tab;
  const content: Record<TabId, () => ReactNode> = {
    config: () => <Configuration waypoints={waypoints} />,
    results: () =>
      result ? (
        <RoutingResults result={result} waypoints={waypoints} />
      ) : error ? (
        <Notice signal="danger">{t(error)}</Notice>
      ) : (
        <Empty icon={Compass}>{t(texts.noResults)}</Empty>
      ),
    pareto: () => <ParetoTab />,
    planner: () => <DeparturePlannerPanel waypoints={waypoints} />,
    windows: () => result && <DepartureWindows result={result} />,
  };
  return (
    <>
      <Tabs
        level="boxes"
        label={t(texts.tabs)}
        tabs={[
          { id: 'config', label: t(texts.tabConfig) },
          { id: 'results', label: t(texts.tabResults), dot: result !== null },
          {
            id: 'pareto',
            label: t(texts.tabPareto),
            tooltip: t(texts.paretoTooltip),
            dot: (result?.paretoFront.length ?? 0) > 0,
          },
          ...(hasWindows ? [{ id: 'windows' as const, label: t(texts.tabWindows), dot: true }] : []),
          { id: 'planner', label: t(texts.tabPlanner), dot: hasPlan },
        ]}
        selected={shownTab}
        onSelect={setTab}
      />
      <ScrolledToTop key={shownTab}>
        {shownTab !== 'config' && <RunProgress />}
        {isPreviousResult && !['config', 'planner'].includes(shownTab) && (
          <Notice signal={error ? 'danger' : 'info'} title={error && t(error)}>
            {t(texts.formerRun)}
          </Notice>
        )}
        {isReplanned && ['results', 'pareto'].includes(shownTab) && (
          <Notice signal="info">
            {t(texts.otherDeparture, { time: formatUtcSlotLabel(result.config.departureTime) })}
          </Notice>
        )}
        {content[shownTab]()}
      </ScrolledToTop>
      {result && drawn && (
        <div className={styles.footer}>
          {drawn.isPartialRoute ? (
            <b className={styles.worse}>{t(texts.partialTitle)}</b>
          ) : (
            <b className={isPreviousResult ? undefined : styles.better}>
              {formatEtaHours(drawn.optimizedRoute.totalTimeHours)}
            </b>
          )}
          {isPreviousResult && <span className={styles.worse}>{t(texts.formerRunShort)}</span>}
          <span>{formatCount(drawn.optimizedRoute.totalDistanceNm)} NM</span>
          <span className={kit.note}>{t(texts[result.config.objective])}</span>
        </div>
      )}
    </>
  );
}

/** Scrolls the sidebar to the top when another tab is shown, so that warnings are seen first. */
function ScrolledToTop({ children }: { children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null);
  useKeptScroll(ref, 0);
  return (
    <div ref={ref} className={styles.stack} style={{ marginTop: 12 }}>
      {children}
    </div>
  );
}

const isBusy = ({ status }: { status: RoutingStatus }) =>
  status === 'fetching_weather' || status === 'computing';

/** Progress of the current run. It continues after the passage is found, with route variants and departures. */
function RunProgress() {
  const t = useText();
  const busy = useIsochroneRouting(isBusy);
  const { status, progress, isWaiting } = useIsochroneRouting();
  const isFirst = useIsochroneRouting(isFirstPassage);
  const isFetching = status === 'fetching_weather';
  const searching = isFirst ? texts.firstPassage : texts.progress;
  return (
    busy && (
      <RunStatus
        percent={progress}
        label={t(texts.progress)}
        status={t(isWaiting ? texts.waiting : isFetching ? texts.fetchingWeather : searching)}
        onCancel={useIsochroneRouting.getState().cancel}
      />
    )
  );
}

/** The tab in which a run is configured and started. */
function Configuration({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  const { config, error, result } = useIsochroneRouting();
  const { updateObjective, compute, clear } = useIsochroneRouting.getState();
  const now = useNow(60_000);
  const { departureMs } = usePassagePlan();
  const busy = useIsochroneRouting(isBusy);
  const isUnderWay = useIsUnderWay();
  const source = weatherSourceFor(gribFile, departureMs, now);
  const hours = pathLengthNm(waypoints) / MOTORING_FLOOR_KTS;
  const isForecast = source === 'climatology' && isForecastOnBoard(waypoints, departureMs, hours);
  const help = { grib: texts.howItWorksGrib, climatology: texts.howItWorksClim, api: texts.howItWorks }[
    isForecast ? 'api' : source
  ];
  return (
    <div className={styles.stack}>
      <div>
        <span className={kit.note}>{t(help)}</span>
        <div className={styles.legend}>
          <span className={styles.better}>{t(texts.legendSail)}</span>
          <span style={{ color: 'var(--accent)' }}>{t(texts.legendMotor)}</span>
          <span className={styles.worse}>{t(texts.legendComfort)}</span>
        </div>
      </div>
      <Section title={t(texts.objective)}>
        <div className={styles.chips}>
          {OBJECTIVES.map((objective) => {
            const Icon = OBJECTIVE_ICONS[objective];
            return (
              <ChoiceChip
                key={objective}
                chosen={objective === config.objective}
                disabled={busy}
                onChoose={() => updateObjective(objective)}
              >
                <Icon size={14} aria-hidden /> {t(texts[objective])}
              </ChoiceChip>
            );
          })}
        </div>
      </Section>
      {isUnderWay ? (
        <Notice signal="info">{t(texts.underWay)}</Notice>
      ) : (
        <Section title={t(departure.title)}>
          <StartOfRun />
          <DepartureField disabled={busy} />
        </Section>
      )}
      <RunHistory disabled={busy} />
      <LimitsLine />
      {!polar && <Notice signal="warn">{t(texts.noPolar)}</Notice>}
      {error && <Notice signal="danger">{t(error)}</Notice>}
      {polar && <PolarNote name={polar.name} speeds={speedsKey(polar)} />}
      {busy ? (
        <RunProgress />
      ) : (
        <div className={styles.chips}>
          <Button
            variant="filled"
            style={{ flex: 1 }}
            leftSection={<Compass size={16} aria-hidden />}
            disabled={!polar || waypoints.length < 2}
            onClick={() => {
              if (!polar) return;
              setOverlay('showIsochrone', true);
              void compute(waypoints, polar, gribFile);
            }}
          >
            {t(texts.compute)}
          </Button>
          {result && (
            <Button color="red" variant="outline" onClick={clear}>
              {t(texts.clear)}
            </Button>
          )}
        </div>
      )}
    </div>
  );
}
