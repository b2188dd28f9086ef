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
import { floats, keepFree, notifyMoveRef, useChartRoom } from '../../core/kit/chartRoom';
import { clearChart } from '../../core/kit/clearChart';
import { Figures } from '../../core/kit/Figures';
import type { Place } from '../../core/kit/freePlace';
import kit from '../../core/kit/kit.module.css';
import { lazyView } from '../../core/kit/lazyView';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { useFloating } from '../../core/kit/useFloating';
import { vital } from '../../core/kit/vital';
import { useBoat } from '../../core/session/useBoat';
import { showPlace } from '../../core/session/useFlyTo';
import { distanceStep, useInSight } from '../../core/session/useInSight';
import { closeSidebar, isSidebarBelow } from '../../core/session/useSidebar';
import { stopScenario } from '../../onboard/simulation/beforeScenario';
import { FINE_ACCURACY_M, formatAccuracy, formatClockTimeSeconds, formatShortDistance } from '../formats';
import { mob } from '../texts';
import { type DriftDatum, ellipsePolygon } from './drift';
import { MobCautions } from './MobCautions';
import styles from './mob.module.css';
import { correctedTimeMs, type MobEvent, type MobSearch, markOf } from './mobEvent';
import { cancel, closeMobPanel, silence, trigger, useManOverboard } from './useManOverboard';
import { useBoatNow, useMobSearch } from './useMobSearch';

const SearchPlanner = lazyView(async () => (await import('./SearchPlanner')).SearchPlanner);

/** Id of the title, which receives the keyboard focus when the alarm was raised by a key. */
export const MOB_TITLE_ID = 'mob-title';

const PANEL_PX = 350;
/** Width of chart beside the panel in which both the boat and the mark, the position of the person overboard, can be seen. */
const VISIBLE_CHART_PX = 320;

/**
 * The panel's default position: left of the chart's centre, where "Go to MOB" shows the mark. On a narrow chart it is further
 * down.
 */
const defaultPlace = (chartPx: number): Place => ({
  x: Math.max(10, chartPx / 2 - 400),
  y: chartPx - PANEL_PX < VISIBLE_CHART_PX ? 170 : 84,
});

/** The panel's position after the sailor has dragged it; null before. It is kept until the window closes. */
const useDraggedPlace = create<{ place: Place | null }>()(() => ({ place: null }));
const keepDraggedPlace = (place: Place) => useDraggedPlace.setState({ place });

/**
 * The panel with what the crew needs to get back to a person overboard. It is part of the program's first script, so
 * that it opens even if no other script can be loaded.
 */
export function MobPanel() {
  const t = useText();
  const event = useManOverboard((s) => s.event);
  const isSimulated = useBoat((s) => s.isSimulated);
  const search = useMobSearch();
  const [isPlannerOpen, setPlannerOpen] = useState(false);
  const { chartPx, isCramped, isShort, isBesideButtons, toggle } = usePanelSize();
  const place = useDraggedPlace((s) => s.place) ?? defaultPlace(chartPx);
  // Infinity: the whole panel stays inside the chart, not only a part of its height.
  const { ref, handle } = useFloating<HTMLElement>(place, keepDraggedPlace, Number.POSITIVE_INFINITY);
  const panel = useMergedRef(ref, notifyMoveRef); // notes on the chart make way when the panel changes its size
  useEffect(uncoverChart, []);
  useWayBackInSight(event, search);
  if (!event || !search) return null;
  const time = search.elapsedSec === null ? '--:--' : formatElapsed(search.elapsedSec);
  // `floats`: the chart is centred in the part that the panel leaves free. `keepFree`: popups and notes don't cover the panel.
  // `vital`: it lies above all dialogs.
  return (
    <section
      ref={panel}
      className={styles.panel}
      aria-label={t(mob.title)}
      data-beside-buttons={isBesideButtons || undefined}
      {...floats}
      {...keepFree}
      {...vital}
    >
      <header className={styles.head} {...handle}>
        <LifeBuoy size={20} aria-hidden />
        <span id={MOB_TITLE_ID} tabIndex={-1}>
          {t(mob.title)}
        </span>
        {isShort && <span>{time}</span>}
        {isCramped && <FoldButton isFolded={isShort} onClick={toggle} />}
        <ActionIcon size={44} style={INHERITED} aria-label={t(common.close)} onClick={closeMobPanel}>
          <X size={20} />
        </ActionIcon>
      </header>
      <div className={styles.body}>
        <PressForSound />
        {isSimulated && <DemonstrationNote />}
        {!isShort && (
          <div className={styles.time}>
            <Clock size={16} aria-hidden /> {t(mob.timeInWater)}
            <b>{time}</b>
          </div>
        )}
        <WayBack search={search} />
        {!isShort && <Mark event={event} />}
        {!isShort && <MobCautions event={event} />}
        <Actions mark={markOf(event)} isCramped={isCramped} />
        {isShort ? (
          <MobCautions event={event} />
        ) : (
          <>
            <PlannerSection isOpen={isPlannerOpen} onToggle={() => setPlannerOpen(!isPlannerOpen)} />
            {!isCramped && (
              <Button size="lg" px="xs" fullWidth onClick={cancel}>
                {t(mob.cancel)}
              </Button>
            )}
          </>
        )}
      </div>
    </section>
  );
}

/**
 * Minimum height of the chart for the whole panel. With less, the panel would hide boat and mark, or its last buttons wouldn't
 * fit. A narrow chart needs more height, because there the panel is below boat and mark instead of beside them.
 */
const roomyHeightPx = (chartPx: number) => (chartPx < 680 ? 640 : 500);

/** Minimum height of the chart for the short panel below the large buttons. With less, it is to the left of them. */
const BELOW_BUTTONS_PX = 380;

/** On a cramped chart the panel shows only the most urgent information until the sailor unfolds it. */
function usePanelSize() {
  const chartPx = useChartRoom((s) => s.room?.clientWidth ?? 0);
  const isCramped = useChartRoom((s) => (s.room?.clientHeight ?? 0) < roomyHeightPx(chartPx));
  const isBesideButtons = useChartRoom((s) => (s.room?.clientHeight ?? 0) < BELOW_BUTTONS_PX);
  const [isUnfolded, setUnfolded] = useState(false);
  const isShort = isCramped && !isUnfolded;
  return { chartPx, isCramped, isShort, isBesideButtons, toggle: () => setUnfolded(isShort) };
}

/** Closes the panels and the sidebar that cover the chart, so that boat and mark can be seen. */
function uncoverChart() {
  clearChart();
  if (isSidebarBelow()) closeSidebar();
}

/** Keeps boat, mark and the area around an uncertain mark in the part of the chart that the panel leaves free. */
function useWayBackInSight(event: MobEvent | null, search: MobSearch | null) {
  const boat = useBoatNow();
  const mark = event && markOf(event);
  const way = mark && boat ? [mark, boat, twiceAsFar(mark, boat)] : [mark, boat];
  useInSight([...way, ...uncertainArea(search?.drift)], distanceStep(search?.distanceM ?? 0));
}

/**
 * A point twice as far from the mark as the boat, in the same direction. It is kept in sight too, so that the chart
 * needn't move again soon if the boat sails on.
 */
const twiceAsFar = (mark: LatLng, boat: LatLng): LatLng => ({
  lat: 2 * boat.lat - mark.lat,
  lng: 2 * unwrapLongitude(boat.lng, mark.lng) - mark.lng,
});

/** The ends of the search area's axes, if the mark is uncertain; else nothing. */
const uncertainArea = (drift?: DriftDatum | null) =>
  drift && drift.uncertaintyM > 0
    ? ellipsePolygon(
        { lat: drift.datumLat, lng: drift.datumLng },
        drift.semiMajorM,
        drift.semiMinorM,
        drift.driftHeadingDeg,
        4,
      )
    : [];

const INHERITED = { color: 'inherit' };

function FoldButton({ isFolded, onClick }: { isFolded: boolean; onClick: () => void }) {
  const t = useText();
  const Chevron = isFolded ? ChevronDown : ChevronUp;
  return (
    <ActionIcon
      size={44}
      style={INHERITED}
      aria-label={t(isFolded ? common.unfold : common.fold)}
      aria-expanded={!isFolded}
      onClick={onClick}
    >
      <Chevron size={20} />
    </ActionIcon>
  );
}

/**
 * Notice that a demonstration is running. Its button is for a real emergency: it ends the demonstration and marks the
 * real boat's position.
 */
function DemonstrationNote() {
  const t = useText();
  const markInEarnest = () => {
    stopScenario();
    trigger();
  };
  return (
    <div className={styles.demonstration}>
      {t(alarm.demonstration)}
      <Button size="lg" px="xs" flex="none" onClick={markInEarnest}>
        {t(mob.isReal)}
      </Button>
    </div>
  );
}

/**
 * Distance and bearing from the boat to the mark. If the boat seems to be at the mark only because nothing tells how she has moved
 * since, the distance is the farthest that she can have sailed.
 */
function WayBack({ search: { distanceM, bearingDeg } }: { search: MobSearch }) {
  const t = useText();
  const errorM = useBoatNow()?.accuracyM ?? 0;
  const isAnywhere = distanceM === 0 && errorM > FINE_ACCURACY_M;
  const distance = distanceM === null ? '---' : formatShortDistance(distanceM);
  return (
    <Figures
      underWay
      figures={[
        { label: t(mob.distance), value: isAnywhere ? `<${formatShortDistance(errorM)}` : distance },
        {
          label: t(mob.bearing),
          value: bearingDeg === null ? '---' : formatBearing3(bearingDeg),
          icon: bearingDeg !== null && (
            <ArrowUp size={24} style={{ transform: `rotate(${bearingDeg}deg)` }} aria-hidden />
          ),
        },
      ]}
    />
  );
}

/** Position of the mark, and the time of the alarm. */
function Mark({ event }: { event: MobEvent }) {
  const language = useContentLanguage();
  const mark = markOf(event);
  if (!mark) return null;
  return (
    <div className={styles.place}>
      <span>
        {formatPosition(mark.lat, mark.lng)}
        {formatAccuracy(event.accuracyM)}
      </span>
      <span>{formatClockTimeSeconds(correctedTimeMs(event, event.triggeredAt), language)}</span>
    </div>
  );
}

/** Shows the mark on the chart and silences the alarm; in a cramped panel it also cancels. */
function Actions({ mark, isCramped }: { mark: LatLng | null; isCramped: boolean }) {
  const t = useText();
  const isSettled = useSettled(isCramped);
  return (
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
      {/* Another alarm's message can make the panel cramped, which puts this button where "silence" was: it ignores early presses. */}
      {isCramped && (
        <Button size="lg" px="xs" data-settles={!isSettled || undefined} onClick={cancel}>
          {t(mob.cancelShort)}
        </Button>
      )}
    </div>
  );
}

/** The search planner with the button that opens it. It is loaded when first opened. */
function PlannerSection({ isOpen, onToggle }: { isOpen: boolean; onToggle: () => void }) {
  const t = useText();
  const Chevron = isOpen ? ChevronUp : ChevronDown;
  return (
    <>
      <Button
        size="lg"
        fullWidth
        leftSection={<Target size={20} aria-hidden />}
        rightSection={<Chevron size={20} aria-hidden />}
        aria-expanded={isOpen}
        onClick={onToggle}
      >
        {t(mob.sarPlanner)}
      </Button>
      {isOpen && (
        <Boundary>
          <SearchPlanner />
        </Boundary>
      )}
    </>
  );
}
