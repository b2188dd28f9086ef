import { ActionIcon, Button } from '@mantine/core';
import { useMergedRef } from '@mantine/hooks';
import { ArrowUp, BellOff, ChevronDown, ChevronUp, Clock, LifeBuoy, Target, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { create } from 'zustand';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { PressForSound, useSettled } from '../../core/alarm/AlarmStrips';
import { alarm } from '../../core/alarm/texts';
import { formatElapsed } from '../../core/i18n/durations';
import { formatBearing3, formatPosition } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Boundary } from '../../core/kit/Boundary';
import { covers, keepFree, notifyMoveRef, useChartRoom } from '../../core/kit/chartRoom';
import { clearChart } from '../../core/kit/clearChart';
import { Figures } from '../../core/kit/Figures';
import type { Place } from '../../core/kit/freePlace';
import kit from '../../core/kit/kit.module.css';
import { lazyView } from '../../core/kit/lazyView';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { useFloating } from '../../core/kit/useFloating';
import { vital } from '../../core/kit/vital';
import { useBoat } from '../../core/session/useBoat';
import { showPlace } from '../../core/session/useFlyTo';
import { doublings, useInSight } from '../../core/session/useInSight';
import { closeSidebar, isSidebarBelow } from '../../core/session/useSidebar';
import { stopScenario } from '../../onboard/simulation/beforeScenario';
import { formatAccuracy, formatClockTime, formatClockTimeSeconds, formatShortDistance } from '../formats';
import { mob } from '../texts';
import { type DriftDatum, ellipsePolygon } from './drift';
import styles from './mob.module.css';
import { byPresentClock, isWaiting, type MobEvent, markOf } from './mobEvent';
import { cancel, closeMobPanel, silence, trigger, useManOverboard } from './useManOverboard';
import { useBoatNow, useMobSearch } from './useMobSearch';

const SearchPlanner = lazyView(async () => (await import('./SearchPlanner')).SearchPlanner);

/** The keyboard goes there when the panel was opened by a key. */
export const MOB_TITLE_ID = 'mob-title';

const PANEL_PX = 350;
/** Enough of the chart to see the way back beside the panel. */
const SIGHT_PX = 320;

/** At the left of the chart's middle, where "Go to MOB" shows the mark; on a narrow chart below it. */
const firstPlace = (chartPx: number): Place => ({
  x: Math.max(10, chartPx / 2 - 400),
  y: chartPx - PANEL_PX < SIGHT_PX ? 170 : 84,
});

/** Where the sailor has dragged it, for as long as the window is open. */
const useMobPlace = create<{ put: Place | null }>()(() => ({ put: null }));
const putMob = (put: Place) => useMobPlace.setState({ put });

/** The ends of an area in which the fall itself may have been. */
const doubtfulArea = (drift?: DriftDatum | null) =>
  drift && drift.doubtM > 0
    ? ellipsePolygon(
        { lat: drift.datumLat, lng: drift.datumLng },
        drift.semiMajorM,
        drift.semiMinorM,
        drift.driftHeadingDeg,
        4,
      )
    : [];

/** On a lower chart the whole panel would hide the way back or its own buttons. On a narrow one it stands below the way. */
const roomyHeight = (width: number) => (width < 680 ? 640 : 500);

/** Where the boat will be by then, if it sails on. */
const onceDoubled = (mark: LatLng, boat: LatLng): LatLng => ({
  lat: 2 * boat.lat - mark.lat,
  lng: 2 * unwrapLongitude(boat.lng, mark.lng) - mark.lng,
});

/** Somebody falls while a demonstration runs: the mark belongs where the real boat is. */
function markInEarnest() {
  stopScenario();
  trigger();
}

/** What the crew needs to get back to somebody overboard. It comes with the program's first script. */
export function MobPanel() {
  const t = useText();
  const language = useContentLanguage();
  const event = useManOverboard((s) => s.event);
  const isSimulated = useBoat((s) => s.isSimulated);
  const search = useMobSearch();
  const [plans, setPlans] = useState(false);
  const width = useChartRoom((s) => s.room?.clientWidth ?? 0);
  const isCramped = useChartRoom((s) => (s.room?.clientHeight ?? 0) < roomyHeight(width));
  const isSettled = useSettled(isCramped);
  const [isUnfolded, setUnfolded] = useState(false);
  const isShort = isCramped && !isUnfolded;
  const place = useMobPlace((s) => s.put) ?? firstPlace(width);
  const { ref, handle } = useFloating<HTMLElement>(place, putMob, Number.POSITIVE_INFINITY);
  const panel = useMergedRef(ref, notifyMoveRef);
  // Boat and mark come before all that was open.
  useEffect(() => {
    clearChart();
    if (isSidebarBelow()) closeSidebar();
  }, []);
  const mark = event && markOf(event);
  const boat = useBoatNow();
  const way = mark && boat ? [mark, boat, onceDoubled(mark, boat)] : [mark, boat];
  useInSight([...way, ...doubtfulArea(search?.drift)], doublings(search?.distanceM ?? 0));
  if (!event || !search) return null;
  const { elapsedSec, distanceM, bearingDeg } = search;
  const time = elapsedSec === null ? '--:--' : formatElapsed(elapsedSec);
  return (
    <section
      ref={panel}
      className={styles.panel}
      aria-label={t(mob.title)}
      {...covers}
      {...keepFree}
      {...vital}
    >
      <header className={styles.head} {...handle}>
        <LifeBuoy size={20} aria-hidden />
        <span id={MOB_TITLE_ID} tabIndex={-1}>
          {t(mob.title)}
        </span>
        {isShort && <span>{time}</span>}
        {isCramped && (
          <ActionIcon
            size={44}
            style={{ color: 'inherit' }}
            aria-label={t(isShort ? common.unfold : common.fold)}
            aria-expanded={!isShort}
            onClick={() => setUnfolded(isShort)}
          >
            {isShort ? <ChevronDown size={20} /> : <ChevronUp size={20} />}
          </ActionIcon>
        )}
        <ActionIcon
          size={44}
          style={{ color: 'inherit' }}
          aria-label={t(common.close)}
          onClick={closeMobPanel}
        >
          <X size={20} />
        </ActionIcon>
      </header>
      <div className={styles.body}>
        <PressForSound />
        {isSimulated && (
          <div className={styles.demonstration}>
            {t(alarm.demonstration)}
            <Button size="lg" px="xs" flex="none" onClick={markInEarnest}>
              {t(mob.isReal)}
            </Button>
          </div>
        )}
        {!isShort && (
          <div className={styles.time}>
            <Clock size={16} aria-hidden /> {t(mob.timeInWater)}
            <b>{time}</b>
          </div>
        )}
        <Figures
          underWay
          figures={[
            { label: t(mob.distance), value: distanceM === null ? '---' : formatShortDistance(distanceM) },
            {
              label: t(mob.bearing),
              value: bearingDeg === null ? '---' : formatBearing3(bearingDeg),
              icon: bearingDeg !== null && <BearingArrow degrees={bearingDeg} />,
            },
          ]}
        />
        {mark && !isShort && (
          <div className={styles.place}>
            <span>
              {formatPosition(mark.lat, mark.lng)}
              {formatAccuracy(event.accuracyM)}
            </span>
            <span>{formatClockTimeSeconds(byPresentClock(event, event.triggeredAt), language)}</span>
          </div>
        )}
        {!isShort && <Cautions event={event} />}
        <div className={`${styles.actions} ${kit.inReach}`}>
          <Button
            size="lg"
            variant="filled"
            color="red"
            px="xs"
            disabled={!mark}
            onClick={() => mark && showPlace(mark.lat, mark.lng)}
          >
            {t(isCramped ? mob.goToShort : mob.goToMOB)}
          </Button>
          <Tooltip content={t(alarm.silence)}>
            <ActionIcon size={50} variant="default" aria-label={t(alarm.silence)} onClick={silence}>
              <BellOff size={20} />
            </ActionIcon>
          </Tooltip>
          {/* Any alarm's strip makes the panel short, and this stands then where silencing was. */}
          {isCramped && (
            <Button size="lg" px="xs" data-settles={!isSettled || undefined} onClick={cancel}>
              {t(mob.cancelShort)}
            </Button>
          )}
        </div>
        {isShort ? (
          <Cautions event={event} />
        ) : (
          <>
            <Button
              size="lg"
              fullWidth
              leftSection={<Target size={20} aria-hidden />}
              rightSection={
                plans ? <ChevronUp size={20} aria-hidden /> : <ChevronDown size={20} aria-hidden />
              }
              aria-expanded={plans}
              onClick={() => setPlans(!plans)}
            >
              {t(mob.sarPlanner)}
            </Button>
            {plans && (
              <Boundary>
                <SearchPlanner />
              </Boundary>
            )}
            {!isCramped && (
              <Button size="lg" fullWidth onClick={cancel}>
                {t(mob.cancel)}
              </Button>
            )}
          </>
        )}
      </div>
    </section>
  );
}

/** In less time a boat hardly leaves the mark. */
const LATE_S = 10;

/** What makes the mark less than sure, in the order in which it matters. */
function Cautions({ event }: { event: MobEvent }) {
  const t = useText();
  const language = useContentLanguage();
  const boat = useBoatNow();
  if (isWaiting(event)) return <Notice signal="warn" title={t(mob.waiting)} />;
  const { checkIn, triggeredAt, markedAt } = event;
  const accuracy = formatAccuracy(boat?.accuracyM ?? null);
  const lateS = triggeredAt && markedAt ? (Date.parse(markedAt) - Date.parse(triggeredAt)) / 1000 : 0;
  return (
    <>
      {!markOf(event) && <Notice signal="danger">{t(mob.markLost)}</Notice>}
      {checkIn && (
        <Notice signal="warn">
          {t(mob.checkIn, { time: formatClockTime(byPresentClock(event, checkIn.at), language) })}
        </Notice>
      )}
      {lateS > LATE_S && (
        <Notice signal="warn">{t(mob.markedLater, { late: formatElapsed(Math.round(lateS)) })}</Notice>
      )}
      {lateS < -LATE_S && (
        <Notice signal="warn">{t(mob.markedBefore, { early: formatElapsed(Math.round(-lateS)) })}</Notice>
      )}
      {!boat && <Notice signal="warn">{t(mob.boatLost)}</Notice>}
      {boat?.fixAt ? (
        <Notice signal="warn">
          {t(mob.byReckoning, { time: formatClockTime(boat.fixAt, language), accuracy })}
        </Notice>
      ) : (
        accuracy && <Notice signal="warn">{t(mob.boatRough, { accuracy })}</Notice>
      )}
    </>
  );
}

const BearingArrow = ({ degrees }: { degrees: number }) => (
  <ArrowUp size={24} style={{ transform: `rotate(${degrees}deg)` }} aria-hidden />
);
