import { Ban, Compass, Route, Spline } from 'lucide-react';
import * as v from 'valibot';
import { HOUR_MS } from '../../common/utcTime';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { useOverlays } from '../core/session/overlays';
import { momentsToShow, useShown } from '../core/session/useShown';
import { storedValue } from '../core/store/storedValue';
import { usePassagePlan } from '../planning/passage/usePassagePlan';
import { forActiveRoute, forPassageAhead } from '../planning/routes/forActiveRoute';
import { activePassage, useHasPassage, useUserRoutes } from '../planning/routes/useUserRoutes';
import { barriers } from './barriers/texts';
import { followBarriers } from './barriers/useBarriers';
import { MOTORING_FLOOR_KTS } from './isochroneConfig';
import { useDeparturePlanner } from './planner/useDeparturePlanner';
import {
  cancelOutdatedTexts,
  drawPlannedDepartures,
  showTimeOfChosenPlaces,
  showTimeOfDepartures,
  syncRoutingWithActiveRoute,
} from './session';
import { useIsRoutingDrawn } from './useIsRoutingDrawn';

/** Where the sailor has dragged the compass card; null while it is in the row. */
const compassCardPlace = storedValue(
  'brivanta-compass-card-pos',
  v.nullable(v.object({ x: v.number(), y: v.number() })),
  null,
);

/** Whether the chart shows the routes of the departure planner. */
function useIsPlanDrawn() {
  const isWanted = useOverlays((s) => s.showIsochrone);
  const hasPlan = useDeparturePlanner((s) => s.plan !== null);
  return isWanted && hasPlan;
}

/**
 * Whether the chart's time range must be extended to the end of the passage, because the passage is routed or may end after the
 * default range. `PassageOnClock` extends it.
 */
function useExtendsTimeRange() {
  const isDrawn = useIsRoutingDrawn();
  const endMs = useShown((s) => momentsToShow({ ...s, passage: null }).at(-1) ?? 0);
  const distanceNm = useUserRoutes((s) => activePassage(s)?.totalDistanceNm ?? 0);
  const { departureMs } = usePassagePlan();
  // The latest arrival, at the boat's lowest speed.
  const latestMs = departureMs + (distanceNm / MOTORING_FLOOR_KTS) * HOUR_MS;
  return isDrawn || (distanceNm > 0 && latestMs > endMs);
}

/** Weather routing: finds the best passage for the sailor's boat, within the sailor's limits. */
export const feature: Feature = {
  layers: [
    {
      // Draws nothing: extends the time line below the chart to the end of the passage.
      id: 'passageOnClock',
      order: 0,
      useShown: useExtendsTimeRange,
      view: async () => (await import('./passage/PassageOnClock')).PassageOnClock,
    },
    {
      id: 'barriers',
      order: 61,
      switch: {
        key: 'showBarriers',
        category: 'routing',
        order: 2,
        icon: Ban,
        colour: '#f87171',
        label: ['Barriers', 'Barrières'],
        tooltip: [
          'Draw exclusion zones the router must avoid (TSS, piracy, ice, restricted areas)',
          'Dessiner des zones à éviter par le routage (DST, piraterie, glaces, zones réglementées)',
        ],
        hint: [
          'Click the map to drop vertices, double-click to close the zone. Enabled zones are avoided when routing.',
          'Cliquez sur la carte pour poser les sommets, double-cliquez pour fermer la zone. Le routage évite les zones actives.',
        ],
      },
      view: async () => (await import('./barriers/BarriersLayer')).BarriersLayer,
    },
    {
      id: 'isochrones',
      order: 62.5,
      switch: {
        key: 'showIsochrone',
        category: 'routing',
        order: 1,
        icon: Route,
        colour: '#22d3ee',
        label: ['Isochrones', 'Isochrones'],
        tooltip: ['Weather-optimized route isochrones', 'Isochrones de la route optimisée par la météo'],
        details: async () => (await import('./sailPlan/SailPlanLegList')).SailPlanLegList,
      },
      useShown: useIsRoutingDrawn,
      view: async () => (await import('./chart/IsochroneLayer')).IsochroneLayer,
    },
    {
      id: 'ensembleRoutes',
      order: 62.6,
      switch: {
        key: 'showEnsembleRouting',
        category: 'routing',
        order: 3,
        icon: Spline,
        colour: '#a78bfa',
        label: ['Ensemble Routes', 'Routes ensemble'],
        tooltip: [
          'Spaghetti routing — route bundle from ensemble weather members (ECMWF/GFS/ICON)',
          'Routage spaghetti — faisceau de routes issu des membres d’une météo d’ensemble (ECMWF/GFS/ICON)',
        ],
      },
      view: async () => (await import('./ensemble/EnsembleRoutesLayer')).EnsembleRoutesLayer,
    },
    {
      id: 'departurePlan',
      order: 62.7,
      useShown: useIsPlanDrawn,
      view: async () => (await import('./planner/DeparturePlanLayer')).DeparturePlanLayer,
    },
  ],
  tabs: [
    { id: 'route/routing', order: 4, label: ['Routing', 'Routage'] },
    { id: 'route/stats/timeline', order: 4, label: ['Timeline', 'Chronologie'], useShown: useHasPassage },
    { id: 'route/perf', order: 7, label: ['Perf', 'Perf'] },
  ],
  panels: [
    {
      id: 'passageSummary',
      place: 'tab:route/stats/summary',
      order: 1,
      view: async () => forActiveRoute((await import('./passage/PassageSummary')).PassageSummary),
    },
    {
      id: 'passageSeason',
      place: 'tab:route/stats/weather',
      order: 1,
      view: async () => forActiveRoute((await import('./passage/SeasonalRisks')).SeasonalRisks),
    },
    {
      id: 'polars',
      place: 'tab:route/route',
      order: 1,
      view: async () => (await import('./polar/PolarSelector')).PolarSelector,
    },
    {
      id: 'passageTimeline',
      place: 'tab:route/stats/timeline',
      order: 1,
      view: async () =>
        forPassageAhead((await import('./timeline/PassageTimelinePanel')).PassageTimelinePanel),
    },
    {
      id: 'routing',
      place: 'tab:route/routing',
      order: 1,
      view: async () => (await import('./panel/IsochronePanel')).IsochronePanel,
    },
    {
      id: 'performance',
      place: 'tab:route/perf',
      order: 1,
      view: async () => (await import('./performance/PerformancePanel')).PerformancePanel,
    },
    {
      id: 'routingEnds',
      place: 'over-chart',
      order: 1,
      view: async () => (await import('./RoutingAnnouncement')).RoutingAnnouncement,
    },
    {
      id: 'compassCard',
      place: 'chart',
      order: 62,
      icon: Compass,
      label: ['Passage', 'Traversée'],
      width: 320,
      useShown: useHasPassage,
      startsOut: compassCardPlace,
      view: async () => (await import('./compassCard/BoatConditionsCompass')).BoatConditionsCompass,
    },
    {
      id: 'routingLegend',
      place: 'legends',
      order: 62.5,
      useShown: useIsRoutingDrawn,
      view: async () => (await import('./chart/IsochroneLegend')).IsochroneLegend,
    },
    {
      id: 'barriersPanel',
      place: 'chart',
      order: 61,
      icon: Ban,
      label: barriers.title,
      width: 300,
      switch: 'showBarriers',
      view: async () => (await import('./barriers/BarriersPanel')).BarriersPanel,
    },
  ],
  session: [
    beginLater(async () => (await import('./passage/followBoat')).followBoat),
    cancelOutdatedTexts,
    drawPlannedDepartures,
    showTimeOfDepartures,
    syncRoutingWithActiveRoute,
    showTimeOfChosenPlaces,
    followBarriers,
    beginLater(async () => (await import('./passage/shareForecasts')).shareForecasts),
  ],
};
