import { Button, Checkbox } from '@mantine/core';
import { useMemo } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { localTime } from '../../core/i18n/clock';
import { type Text, useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { useBoat } from '../../core/session/useBoat';
import { PlanFields } from '../../planning/passage/PlanFields';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import { routeStats } from '../../planning/routes/routeTexts';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { boatOnPassage } from '../../routing/passage/remainingPassage';
import { useForecastOnTheWay, usePassageAhead } from '../../routing/passage/usePassage';
import { buildPassageTimeline } from '../../routing/timeline/passageTimeline';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { timeline } from '../../weather/timeline/texts';
import { DAY_AND_CLOCK, ScheduleView } from './ScheduleView';
import { chooseSystem, generate, type Schedule, useWatches } from './useWatches';
import styles from './watches.module.css';
import { fitOf } from './watchSchedules';
import { watchSchedule as texts } from './watchScheduleTexts';
import { type WatchCrewMember, type WatchSystemType, watchkeepers } from './watchSystem';

const WATCH_SYSTEM_OPTIONS: readonly { type: WatchSystemType; label: Text; description: Text }[] = [
  { type: '3h', label: ['3h / 3h', '3h / 3h'], description: texts.desc3h },
  { type: '4h', label: ['4h / 4h', '4h / 4h'], description: texts.desc4h },
  { type: '4-4-6', label: ['4-4-6', '4-4-6'], description: texts.desc446 },
  { type: 'swedish', label: texts.swedish, description: texts.descSwedish },
];

const isSameCrew = (one: readonly WatchCrewMember[], other: readonly WatchCrewMember[]) =>
  one.map(({ id, role }) => id + role).join() === other.map(({ id, role }) => id + role).join();

/** Two watches: by as much an arrival moves with each forecast. */
const CYCLE_MS = 8 * HOUR_MS;

interface PlanningTabProps {
  route: CalculatedRoute;
  schedule: Schedule | null;
}

export function PlanningTab({ route: { waypoints }, schedule }: PlanningTabProps) {
  const t = useText();
  const { crew, systemType, isDoubled } = useWatches();
  const ahead = usePassageAhead();
  const passage = ahead?.passage ?? null;
  const isUnderWay = ahead?.isUnderWay ?? false;
  const isPlaceKnown = useBoat((boat) => boatOnPassage(boat, Date.now()) !== null);
  const nowMs = useNow(60_000);
  const { isLoading } = useForecastOnTheWay(passage);
  const limits = useAlertThresholds((s) => s.thresholds);
  const { plan } = usePassagePlan();
  const route = useUserRoutes(activeRoute);
  const madeFor = useMemo(
    () => ({
      routeId: route?.id ?? '',
      routeName: route?.name || 'Route',
      way: waypoints.map(({ lat, lng }) => `${lat.toFixed(3)},${lng.toFixed(3)}`).join(' '),
      plannedMs: plan.departureMs,
    }),
    [route, waypoints, plan.departureMs],
  );
  const onGenerate = () => {
    if (!ahead || !passage) return;
    const { parts } = buildPassageTimeline(passage, waypoints.slice(ahead.firstLeg), limits, Date.now());
    const { departureMs, arrivalMs, moments } = passage;
    generate(madeFor, { departureMs, arrivalMs, moments, parts });
  };
  const fit = schedule && fitOf(schedule, { madeFor, nowMs, isUnderWay: isPlaceKnown ? isUnderWay : null });
  return (
    <>
      <h3 className={styles.heading}>{t(texts.system)}</h3>
      <div className={styles.systems}>
        {WATCH_SYSTEM_OPTIONS.map(({ type, label, description }) => (
          <Card key={type} chosen={type === systemType} onChoose={() => chooseSystem(type)}>
            <b>{t(label)}</b>
            <div className={kit.soft}>{t(description)}</div>
          </Card>
        ))}
      </div>
      <Checkbox
        label={t(texts.autoDouble)}
        checked={isDoubled}
        onChange={({ currentTarget }) => useWatches.setState({ isDoubled: currentTarget.checked })}
      />
      {isUnderWay && <p className={kit.note}>{t(timeline.fromBoat)}</p>}
      <PlanFields isUnderWay={isUnderWay} />
      {isLoading && <p className={kit.note}>{t(routeStats.fetchingForecast)}</p>}
      {watchkeepers(crew).length < 2 && <Notice signal="info">{t(texts.warnTooFew)}</Notice>}
      <Button
        variant="filled"
        disabled={isLoading || !passage || watchkeepers(crew).length < 2}
        onClick={onGenerate}
      >
        {t(texts.generate)}
      </Button>
      {schedule && (schedule.systemType !== systemType || !isSameCrew(schedule.crew, crew)) && (
        <p className={kit.note}>{t(texts.stays)}</p>
      )}
      {schedule &&
        passage &&
        fit === 'fits' &&
        Math.abs(passage.arrivalMs - schedule.arrivalMs) > CYCLE_MS && (
          <Notice signal="info">
            {t(texts.endsElse, { time: localTime(passage.arrivalMs, DAY_AND_CLOCK) })}
          </Notice>
        )}
      {schedule && fit && schedule.slots.length > 0 && (
        <ScheduleView key={schedule.key} schedule={schedule} fit={fit} />
      )}
    </>
  );
}
