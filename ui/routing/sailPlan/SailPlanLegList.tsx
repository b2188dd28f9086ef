/*
 * Renders a collapsible list of the legs of the last optimised route and lets the user select one.
 * The route comes from the routing store and its legs from the cache behind `sailPlanOf`. A click
 * writes the shared selection, and the pressed state is read back from there, so a leg selected
 * elsewhere shows here too.
 */
import { ChevronDown, ChevronRight, Sailboat } from 'lucide-react';
import { useEffect, useState } from 'react';
import { formatSailSegmentDuration } from '../../core/i18n/durations';
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { formatWaypointTime } from '../chart/isochroneDrawing';
import { trackOf } from '../isochroneResult';
import styles from '../routing.module.css';
import { sailPlan as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { courseText, type SailSegment, sailsText } from './sailPlan';
import { hideLeg, sailPlanOf, showLeg, useLegOf } from './useShownLeg';

/** The sail plan as a short list below the chart layer's switch. */
export function SailPlanLegList() {
  const t = useText();
  const route = useIsochroneRouting((s) => s.lastResult?.optimizedRoute);
  // The cache returns the same leg objects on each render, and `leg === selectedLeg` below depends
  // on that identity.
  const plan = route && sailPlanOf(route);
  const [isOpen, setIsOpen] = useState(false);
  const selectedLeg = useLegOf(route);
  // `hideLeg` is returned as the cleanup, so the selection is cleared on unmount, not on mount.
  useEffect(() => hideLeg, []);
  if (!route) return <p className={kit.note}>{t(texts.noResult)}</p>;
  if (!plan?.length) return null;
  const legText = (leg: SailSegment) => {
    const duration = formatSailSegmentDuration(leg.durationHours);
    // A wait shows where the boat lies, how long, and when the wait ends.
    if (leg.sail.pointOfSail === 'waiting')
      return `${courseText(leg, trackOf(route), t)} · ${duration} → ${formatWaypointTime(trackOf(route)[leg.endIndex]?.time ?? 0)}`;
    // A leg of 0.1 NM or less shows just its point of sail, without distance or duration.
    const sailed = leg.distanceNm > 0.1 ? ` · ${formatWithUnit(leg.distanceNm, 'NM', 1)} · ${duration}` : '';
    return t(texts[leg.sail.pointOfSail]) + sailed;
  };
  const Chevron = isOpen ? ChevronDown : ChevronRight;
  return (
    <div>
      <button type="button" className={styles.leg} aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        <Chevron size={14} aria-hidden /> <Sailboat size={14} aria-hidden />
        {t(texts.title)} ({plan.length})
      </button>
      {isOpen &&
        plan.map((leg) => (
          <button
            key={leg.startIndex}
            type="button"
            className={styles.leg}
            aria-pressed={leg === selectedLeg}
            onClick={() => (leg === selectedLeg ? hideLeg() : showLeg(route, leg))}
          >
            <span className={styles.dot} style={{ background: leg.sail.color }} />
            <b>{t(sailsText(leg.sail.label))}</b>
            <span className={kit.note}>
              {formatWithUnit(leg.avgTws, 'kts', 0)} · {legText(leg)}
            </span>
          </button>
        ))}
    </div>
  );
}
