/*
 * Draws departures on the Leaflet map as lines with tooltips, and gives the selected one its
 * waits, ensemble routes and end labels. The outer component decides whether anything is shown and
 * whether a changed route replaces the planned passage. ComparedPassages then merges plan, best
 * departure and changed route into one list, finds the selected index in it, and hands a draw
 * callback to useLayerGroup. The components render no elements of their own. List and index must
 * stay in step, as the highlight depends on position alone.
 */
import { type LayerGroup, marker, polyline } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { chartLine, unwrapLongitude } from '../../../common/sphere';
import { formatEtaHours } from '../../core/i18n/durations';
import { formatCount, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { common } from '../../core/kit/texts';
import { casedLine } from '../../core/map/casedLine';
import { escapeHtml } from '../../core/map/markup';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useHasArrived, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { formatWaypointTime } from '../chart/isochroneDrawing';
import { chartLabel, drawWaits, type ToChart } from '../chart/isochroneMarks';
import type { ShownDeparture } from '../departures/comparedDepartures';
import { arrivalOf, formatUtcSlotLabel, hasPassed } from '../departures/departureTimes';
import { reasonText } from '../departures/reasonText';
import { useDeparturesNow } from '../departures/useDeparturesNow';
import { useIsRouteChanged } from '../departures/useIsRouteChanged';
import { withUnknownSea } from '../isochroneResult';
import { useJudgedPassage } from '../passage/useJudgedPassage';
import { isochrone, departures as texts, verdicts } from '../texts';
import { chosenDeparture, plannedDeparture, shownEntry, useDeparturePlanner } from './useDeparturePlanner';

/** Colour of the best departure if it isn't one of the compared ones. */
const BEST_COLOR = '#e4ecf6';

/**
 * Draws the passages of the compared departures and of the best one, and highlights the selected one. Once the sailor has changed the
 * route, the planned departure has the way and verdict of that.
 */
export function DeparturePlanLayer() {
  const { planChanges } = useDeparturesNow();
  const hasArrived = useHasArrived();
  const isChanged = useIsRouteChanged(planChanges);
  // Stands after the hooks, which must run on every render. Once the boat has arrived or moved,
  // none of the passages is drawn.
  if (hasArrived || planChanges.includes('boatMoved')) return null;
  return isChanged ? <WithChangedRoute /> : <ComparedPassages changedRoute={null} />;
}

/**
 * A component of its own, so that useJudgedPassage runs only while the route is changed; a hook
 * can't be called conditionally inside ComparedPassages.
 */
const WithChangedRoute = () => <ComparedPassages changedRoute={useJudgedPassage()} />;

function ComparedPassages({ changedRoute }: { changedRoute: ShownDeparture | null }) {
  const t = useText();
  const centreLng = useCentreLongitude();
  const { ofPlan, best } = useDeparturesNow();
  const chosen = useDeparturePlanner((s) => s.selectedEntryIndex);
  const plannedMs = useUserRoutes(plannedDeparture);
  const chosenMs = useUserRoutes(chosenDeparture);
  // Without a selection or a planned time, the lookup only tells whether the best departure is
  // among those of the plan.
  const isCompared = shownEntry(ofPlan, best, null, null) >= 0;
  const entries = useMemo(() => {
    // The best one goes at the end, so the indices of the plan's entries, and with them the stored
    // selection, remain valid. It is left out if it is already compared or if the sailor has
    // chosen a departure.
    const compared: ShownDeparture[] = best && !isCompared && chosenMs === null ? [...ofPlan, best] : ofPlan;
    return compared.map((entry) => {
      const { departureTime, color = BEST_COLOR } = entry;
      const isChanged = changedRoute?.departureTime.getTime() === departureTime.getTime();
      // The changed passage takes over way and verdict but keeps the colour of the entry it
      // replaces. Without a changed route the times never match, and the entry stays as it is.
      return { ...(isChanged ? changedRoute : entry), color };
    });
  }, [ofPlan, best, isCompared, chosenMs, changedRoute]);
  // A chosen departure that isn't among them is drawn as the routed passage.
  const favourite = chosenMs === null ? best : { departureTime: new Date(chosenMs) };
  // Has to search the merged list, because the loop below compares this index with its own
  // position.
  const selected = shownEntry(entries, favourite, chosen, plannedMs);
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const [i, entry] of entries.entries()) {
        const { route, color, departureTime, verdict, ensemble } = entry;
        // No timer is needed: `entries` changes when a departure has passed.
        if (hasPassed(entry, Date.now())) continue;
        const label = formatUtcSlotLabel(departureTime);
        const [from, to] = [route?.points[0], route?.points.at(-1)];
        // With a single point, both ends are the same object and there is no line to draw.
        if (!route || !from || !to || from === to) continue;
        // The start is unwrapped against the chart's centre, and the other points against the
        // start. Unwrapping each against the centre could tear a passage apart where it crosses
        // the date line.
        const near = unwrapLongitude(from.lng, centreLng);
        const toChart: ToChart = ({ lat, lng }) => [lat, unwrapLongitude(lng, near)];
        const path = chartLine(route.points).map(toChart);
        const isChosen = i === selected;
        const line = isChosen
          ? casedLine(path, { color })
          : polyline(path, { color, weight: 2.5, opacity: 0.6, dashArray: '8 4' });
        const reason = reasonText(entry, t);
        // Leaflet inserts a tooltip string as HTML, so the label, reason and wind text are escaped
        // before the line breaks are added.
        const tooltipLines = [
          `<b>${escapeHtml(label)}</b> ${t(verdicts[verdict])}`,
          ...(reason ? [escapeHtml(reason)] : []),
          `${formatEtaHours(route.totalTimeHours)} · ${formatCount(route.totalDistanceNm)} NM`,
          `${escapeHtml(t(texts.maxWind))}${t(common.colon)} ${route.maxWind.toFixed(0)} kts · Hs: ${withUnknownSea(route, `${formatNumber(route.maxWave, 1)} m`, '≥') ?? '--'}`,
        ];
        line.bindTooltip(tooltipLines.join('<br>'), { sticky: true }).addTo(group);
        // What follows belongs to the selected passage alone; the others end with their line and
        // tooltip.
        if (!isChosen) continue;
        drawWaits(group, route, toChart, t);
        // The ensemble's lines share toChart, so they lie in the same turn of longitude as the
        // main one. Being non-interactive, they don't take the pointer from its tooltip.
        for (const { points } of ensemble?.routes ?? [])
          polyline(chartLine(points).map(toChart), {
            color,
            weight: 1.5,
            opacity: 0.7,
            dashArray: '4 3',
            interactive: false,
          }).addTo(group);
        // No bare GO where there is a remark on it: only the tooltip has room for that.
        const told = verdict === 'GO' && reason ? [] : [t(verdicts[verdict])];
        // The offset lifts these labels above other markers, and without interaction they let the
        // pointer through to what lies beneath.
        const quiet = { interactive: false, zIndexOffset: 1000 };
        marker(toChart(from), {
          icon: chartLabel(color, [label, ...told].join(' · ')),
          ...quiet,
        }).addTo(group);
        const time = formatWaypointTime(to.time);
        // Without an arrival, the last point is only where the computed way ends, so its time is
        // worded as a partial end, not as an ETA.
        const eta = t(arrivalOf(entry) === null ? isochrone.partialEnd : isochrone.chartEta, { time });
        marker(toChart(to), { icon: chartLabel(color, eta), ...quiet }).addTo(group);
      }
    },
    [entries, selected, centreLng, t],
  );
  useLayerGroup(draw);
  return null;
}
