/*
 * Shows the sail plan of a route as one card per leg, with warnings, and can follow the boat along
 * it. `sailPlanOf` supplies the legs, and `useTracking` finds the one that the boat is on and
 * selects it with `showLeg`. The cards read the selection back through `useLegOf`. Their buttons
 * write to the same store, so selection by hand and by tracking share one state, and the latest
 * write wins. Legs are compared by identity, which works because the plan is cached per route.
 */
import { LocateFixed, LocateOff, Sailboat, TriangleAlert, Waves } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatSailSegmentDuration } from '../../core/i18n/durations';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { formatWaypointTime } from '../chart/isochroneDrawing';
import { type RoutedRoute, type RoutePoint, trackOf } from '../isochroneResult';
import styles from '../routing.module.css';
import { sailPlan as texts } from '../texts';
import { activeSailSegmentIndex, courseText, type SailSegment, sailsText } from './sailPlan';
import { hideLeg, sailPlanOf, showLeg, useLegOf } from './useShownLeg';

/** Knots by which another forecast must exceed the one that the sails are chosen for, to be told. */
const CLEARLY_STRONGER_KN = 5;

/** The sail plan, leg by leg. The selected leg is highlighted on the chart: with tracking on, the one that the boat is on. */
export function SailPlanPanel({ route }: { route: RoutedRoute }) {
  const t = useText();
  const plan = sailPlanOf(route);
  const selectedLeg = useLegOf(route);
  // The plan can still be null here, since hooks have to run before the early returns. With an
  // empty list no leg becomes active.
  const { boat, toggle, isTracking, active } = useTracking(route, plan ?? []);
  // Runs only as a cleanup: without it the selected leg would stay in the shared store after the
  // panel has closed.
  useEffect(() => hideLeg, []);
  if (!plan)
    return (
      <Section title={t(texts.title)}>
        <Empty icon={Sailboat}>{t(texts.noTrack)}</Empty>
      </Section>
    );
  // Unlike a missing track, which gets a message, a track too short for a leg shows nothing.
  if (plan.length === 0) return null;
  const points = trackOf(route);
  // Unknown wind counts as 0, and the leading 0 keeps the maximum finite if there are no points.
  // With 18 kn planned, the notice below appears from a `maxWind` of 23 kn.
  const plannedKn = Math.max(0, ...points.map(({ tws }) => tws ?? 0));
  // The missing position is tested first, because the button is then disabled whether or not
  // tracking is on.
  const tracking = !boat ? texts.noGps : isTracking ? texts.trackingDisable : texts.trackingEnable;
  return (
    <Section
      title={`${t(texts.title)} (${t(texts.legs, { count: plan.length })})`}
      note={
        <IconButton
          icon={isTracking ? LocateFixed : LocateOff}
          label={t(tracking)}
          color={isTracking ? 'yellow' : 'gray'}
          disabled={!boat}
          onClick={toggle}
        />
      }
    >
      <p className={kit.note}>{t(texts.explanation)}</p>
      {isTracking && boat && !active && <Notice signal="warn">{t(texts.offRoute)}</Notice>}
      {route.maxWind >= plannedKn + CLEARLY_STRONGER_KN && (
        <Notice signal="warn">
          {t(texts.stronger, { wind: Math.round(route.maxWind), planned: Math.round(plannedKn) })}
        </Notice>
      )}
      <ul className={styles.cards}>
        {plan.map((leg) => (
          <li key={leg.startIndex}>
            <Card chosen={leg === selectedLeg}>
              <div className={styles.chips}>
                <LegButton route={route} leg={leg} isShown={leg === selectedLeg} />
                <LegMarks points={points.slice(leg.startIndex, leg.endIndex)} />
                {leg === active && <span className={kit.note}>{t(texts.boatHere)}</span>}
                <b>{t(texts.until, { time: formatWaypointTime(points[leg.endIndex]?.time ?? 0) })}</b>
              </div>
              <div className={kit.note}>
                {[
                  `${leg.avgTws.toFixed(0)} kts`,
                  courseText(leg, points, t),
                  `${formatNumber(leg.distanceNm, 1)} NM`,
                  formatSailSegmentDuration(leg.durationHours),
                ].join(' · ')}
              </div>
            </Card>
          </li>
        ))}
      </ul>
    </Section>
  );
}

/** Selects or deselects a leg. */
function LegButton({ route, leg, isShown }: { route: RoutedRoute; leg: SailSegment; isShown: boolean }) {
  const t = useText();
  return (
    <button
      type="button"
      className={styles.departure}
      aria-pressed={isShown}
      onClick={() => (isShown ? hideLeg() : showLeg(route, leg))}
    >
      <span className={styles.dot} style={{ background: leg.sail.color }} />
      {t(sailsText(leg.sail.label))}
    </button>
  );
}

/** Speed loss in waves (`kwonLossPct`, named after Kwon's formula for it) and cross seas on a leg. */
function LegMarks({ points }: { points: readonly RoutePoint[] }) {
  const t = useText();
  // `|| []` drops losses of zero as well as missing ones, so the mean covers only the points with
  // a loss: 0, 4 and 8 give 6, not 4.
  const losses = points.flatMap(({ kwonLossPct }) => kwonLossPct || []);
  // The divisor is at least 1, so a leg without losses gets 0 instead of NaN, and its mark is left
  // out.
  const pct = Math.round(losses.reduce((sum, loss) => sum + loss, 0) / Math.max(1, losses.length));
  // One point is enough to mark the whole leg, and a high risk takes precedence over a moderate
  // one.
  const isHigh = points.some(({ crossSeaRisk }) => crossSeaRisk === 'high');
  const crosses = isHigh || points.some(({ crossSeaRisk }) => crossSeaRisk === 'moderate');
  return (
    <span className={styles.marks}>
      {pct > 0 && (
        <Tooltip content={t(texts.kwonTooltip, { pct })}>
          <span className={kit.note}>
            <Waves size={12} aria-hidden /> -{formatWithUnit(pct, '%')}
          </span>
        </Tooltip>
      )}
      {crosses && (
        <Tooltip content={t(isHigh ? texts.crossSeaHigh : texts.crossSeaModerate)}>
          <TriangleAlert
            size={14}
            color={isHigh ? 'var(--danger)' : 'var(--warn)'}
            aria-label={t(isHigh ? texts.crossSeaHigh : texts.crossSeaModerate)}
          />
        </Tooltip>
      )}
    </span>
  );
}

/** While tracking is switched on, selects the leg that the boat is on. */
function useTracking(route: RoutedRoute, plan: readonly SailSegment[]) {
  const now = useNow(10_000);
  const boat: LatLng | null = useBoat((s) => positionNow(s, now));
  // Holds the tracked route instead of a flag, so tracking counts as off as soon as another route
  // is passed in, without an effect to reset it.
  const [tracked, setTracked] = useState<RoutedRoute | null>(null);
  const isTracking = tracked === route;
  // Null if tracking is off, the position is unknown, or the boat is over 20 NM from the nearest
  // track point. The last case triggers the panel's off-route notice.
  const index = isTracking && boat ? activeSailSegmentIndex(boat, trackOf(route), plan) : null;
  const active = index === null ? null : (plan[index] ?? null);
  // Runs when the route or the active leg changes, not at each new position. A leg selected by
  // hand therefore stays selected until the boat gets to another leg.
  useEffect(() => {
    if (active) showLeg(route, active);
  }, [route, active]);
  const toggle = () => {
    // Switching off clears the selection here. Switching on leaves it to the effect above, once an
    // active leg is found.
    if (isTracking) hideLeg();
    setTracked(isTracking ? null : route);
  };
  return { boat, toggle, isTracking, active };
}
