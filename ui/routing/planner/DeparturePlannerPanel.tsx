import { Button, Checkbox, NumberInput } from '@mantine/core';
import { CalendarPlus, Scale, X } from 'lucide-react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { DateTimeField } from '../../core/kit/DateTimeField';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useTimeZoneAt } from '../../geo/time/timeZoneAt';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { ensemblesIn } from '../../weather/ensemble/ensembleForecast';
import { MAX_CALLS } from '../../weather/ensemble/memberWinds';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import type { ShownDeparture } from '../departures/comparedDepartures';
import { DeparturesTable } from '../departures/DeparturesTable';
import { formatUtcSlotLabel, hasPassed } from '../departures/departureTimes';
import type { Advice } from '../departures/rankedDepartures';
import { useDeparturesNow } from '../departures/useDeparturesNow';
import { ForecastAge } from '../ensemble/ForecastAge';
import { ResultWarnings } from '../panel/ResultWarnings';
import { RunStatus } from '../panel/RunStatus';
import { leaveThen } from '../panel/takeOverPassage';
import { WeatherSourceLine } from '../panel/WeatherSourceLine';
import { StartOfRun } from '../passage/PassageStart';
import { useActiveWayAhead } from '../passage/useWayAhead';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import styles from '../routing.module.css';
import { ensembleRouting, explanations, isochrone } from '../texts';
import { planExplanation } from '../words/explanations';
import { ArriveByPlanner } from './ArriveByPlanner';
import {
  comingMornings,
  DEPARTURE_PLAN_COLORS,
  type DeparturePlan,
  isDistantDeparture,
  MAX_DEPARTURES,
} from './departurePlan';
import { departureTable as texts } from './plannerTexts';
import { plannedDeparture, shownEntry, useDeparturePlanner } from './useDeparturePlanner';

/** Time from the last departure in the list to one that is added. */
const STEP_MS = 12 * HOUR_MS;

/** Compares departures that the sailor picks, and says when to leave to arrive in time. */
export function DeparturePlannerPanel({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const hasPolar = usePolarSelection((s) => activePolar(s) !== null);
  const { plan, status, error } = useDeparturePlanner();
  const isComputing = status === 'computing';
  const ahead = useActiveWayAhead();
  if (ahead?.isUnderWay) return <Notice signal="info">{t(isochrone.underWay)}</Notice>;
  return (
    <div className={styles.stack}>
      <span className={kit.note}>{t(texts.subtitle)}</span>
      <StartOfRun />
      <DepartureTimes start={ahead?.legs[0]?.[0] ?? waypoints[0]} disabled={isComputing} />
      <EnsembleChoice disabled={isComputing} />
      {!hasPolar && <Notice signal="warn">{t(isochrone.noPolar)}</Notice>}
      {error && (
        <Notice signal="danger">
          {t(error)} {plan && t(texts.formerPlan)}
        </Notice>
      )}
      {isComputing ? <PlanProgress /> : <PlanButtons waypoints={waypoints} />}
      {plan && <PlanResult plan={plan} isComputing={isComputing} waypoints={waypoints} />}
    </div>
  );
}

function PlanProgress() {
  const t = useText();
  const { progress, isWaiting, cancel } = useDeparturePlanner();
  return (
    <RunStatus
      percent={progress}
      label={t(texts.computing)}
      status={t(isWaiting ? isochrone.waiting : texts.computing)}
      onCancel={cancel}
    />
  );
}

function PlanButtons({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  const { departureTimes, plan, compute, clear } = useDeparturePlanner();
  return (
    <div className={styles.chips}>
      <Button
        variant="filled"
        style={{ flex: 1 }}
        leftSection={<Scale size={16} aria-hidden />}
        disabled={!polar || waypoints.length < 2 || departureTimes.length < 2}
        onClick={() => {
          if (polar) void compute(waypoints, polar, gribFile);
        }}
      >
        {t(texts.compute)}
      </Button>
      {plan && (
        <Button color="red" variant="outline" onClick={clear}>
          {t(texts.clear)}
        </Button>
      )}
    </div>
  );
}

interface PlanResultProps {
  plan: DeparturePlan;
  isComputing: boolean;
  waypoints: readonly UserWaypoint[];
}

/** The compared departures, with the warnings about their weather. */
function PlanResult({ plan, isComputing, waypoints }: PlanResultProps) {
  const t = useText();
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  const selectedIndex = useDeparturePlanner((s) => s.selectedEntryIndex);
  const { selectEntry, setDepartureTimes, compute } = useDeparturePlanner.getState();
  const departures = useDeparturesNow();
  const { ofPlan: entries, planChanges: changes, best } = departures;
  const plannedMs = useUserRoutes(plannedDeparture);
  const isUpToDate = changes.length === 0;
  const forecastAt = plan.entries.find(({ ensemble }) => ensemble)?.ensemble?.forecastAt;
  return (
    <>
      <ResultWarnings {...plan} changes={changes} />
      <WeatherSourceLine result={plan} />
      {plan.ensembleProblem && <Notice signal="warn">{t(plan.ensembleProblem)}</Notice>}
      {forecastAt !== undefined && <ForecastAge forecastAt={forecastAt} />}
      <DeparturesTable
        windows={entries}
        departures={departures}
        computedCount={entries.length}
        requestedCount={plan.departures.length}
        changes={changes}
        isClimate={plan.isClimate}
        chosen={entries[shownEntry(entries, best, selectedIndex, plannedMs)]}
        onChoose={(entry) => selectEntry(entries.indexOf(entry))}
        onLeave={(entry) => void leaveThen(entry, plan, t)}
        onAgain={
          polar
            ? (departureMs) => {
                const laterMs = departureMs - Math.min(...plan.departures);
                setDepartureTimes(plan.departures.map((time) => time + laterMs));
                void compute(waypoints, polar, gribFile);
              }
            : undefined
        }
      />
      {!isComputing && isUpToDate && (
        <>
          <ArriveByPlanner key={plan.computedAt} entries={entries} />
          <PlanExplanation plan={{ ...plan, entries }} advice={departures} />
        </>
      )}
    </>
  );
}

/** The language model's text about the plan. A new one is written when another departure becomes the best. */
function PlanExplanation({ plan, advice }: { plan: DeparturePlan; advice: Advice<ShownDeparture> }) {
  const t = useText();
  const language = useContentLanguage();
  const bestMs = advice.best?.departureTime.getTime();
  const { computedAt, entries, words } = plan;
  const isCurrent = words?.language === language && (words.bestMs ?? bestMs) === bestMs;
  return (
    <AiAnalysis
      id={`plan ${computedAt} ${bestMs} ${language}`}
      title={t(explanations.plan)}
      request={() => {
        const ahead = entries.filter((entry) => !hasPassed(entry, Date.now()));
        return planExplanation({ ...plan, entries: ahead }, language, advice);
      }}
      savedText={isCurrent ? words.text : undefined}
      onWritten={(text) => useDeparturePlanner.getState().addWords(computedAt, { text, language, bestMs })}
      isAutomatic
    />
  );
}

/** Settings for the ensemble routing of departures that are several days ahead. */
function EnsembleChoice({ disabled }: { disabled: boolean }) {
  const t = useText();
  const { departureTimes, ensembleEnabled, ensembleThresholdDays, setEnsemble } = useDeparturePlanner();
  const isFile = useGribStack((s) => ensemblesIn(s.gribFile).length > 0);
  const now = useNow(60_000);
  const needsEnsemble =
    ensembleEnabled && departureTimes.some((time) => isDistantDeparture(time, now, ensembleThresholdDays));
  return (
    <div className={styles.chips}>
      <Checkbox
        label={t(texts.enableEnsemble)}
        checked={ensembleEnabled}
        disabled={disabled}
        onChange={({ currentTarget }) => setEnsemble({ ensembleEnabled: currentTarget.checked })}
      />
      {ensembleEnabled && (
        <>
          &gt;
          <NumberInput
            style={{ width: 72 }}
            aria-label={t(texts.days)}
            min={3}
            max={7}
            clampBehavior="none"
            value={ensembleThresholdDays}
            disabled={disabled}
            onChange={(days) => setEnsemble({ ensembleThresholdDays: Math.trunc(Number(days)) || 5 })}
          />
          {t(texts.days)}
        </>
      )}
      {needsEnsemble && !isFile && (
        <span className={kit.note}>{t(ensembleRouting.cost, { calls: MAX_CALLS })}</span>
      )}
    </div>
  );
}

/** The list of departures to compare. */
function DepartureTimes({ start, disabled }: { start: LatLng | undefined; disabled: boolean }) {
  const t = useText();
  const chartCentre = useChartPlace((s) => s.center);
  const { lat, lng } = start ?? chartCentre;
  const timeZone = useTimeZoneAt(lat, lng);
  const times = useDeparturePlanner((s) => s.departureTimes);
  const { setDepartureTimes } = useDeparturePlanner.getState();
  const { departureMs } = usePassagePlan();
  return (
    <Section title={t(texts.departures)}>
      <div className={styles.stack}>
        {times.length === 0 && <Empty icon={CalendarPlus}>{t(texts.minDepartures)}</Empty>}
        {times.map((time, i) => (
          <div key={i} className={styles.chips}>
            <span className={styles.dot} style={{ background: DEPARTURE_PLAN_COLORS[i] }} />
            <DateTimeField
              inUtc
              label={`${t(texts.departure)} ${i + 1}`}
              value={new Date(time)}
              disabled={disabled}
              onChange={(chosen) => setDepartureTimes(times.with(i, chosen.getTime()))}
            />
            <IconButton
              icon={X}
              label={t(texts.remove, { departure: formatUtcSlotLabel(new Date(time)) })}
              disabled={disabled}
              onClick={() => setDepartureTimes(times.toSpliced(i, 1))}
            />
          </div>
        ))}
        <div className={styles.chips}>
          <Tooltip content={t(texts.autoGenerateHint)}>
            <Button
              disabled={disabled || !timeZone}
              onClick={() => timeZone && setDepartureTimes(comingMornings(Date.now(), timeZone))}
            >
              {t(texts.autoGenerate)}
            </Button>
          </Tooltip>
          {times.length < MAX_DEPARTURES ? (
            <Button
              disabled={disabled}
              onClick={() =>
                setDepartureTimes([...times, Math.max(times.at(-1) ?? departureMs, Date.now()) + STEP_MS])
              }
            >
              {t(texts.addDeparture)}
            </Button>
          ) : (
            <span className={kit.note}>{t(texts.maxDepartures)}</span>
          )}
        </div>
      </div>
    </Section>
  );
}
