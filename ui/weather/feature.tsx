import { ChartRadar, ChartSpline, CloudSun, GitCompareArrows, SatelliteDish } from 'lucide-react';
import type { Feature } from '../core/feature';
import { useOverlays } from '../core/session/overlays';
import { useTimedLayers } from '../core/session/useLayerTime';
import { useShown } from '../core/session/useShown';
import { useHasPassage } from '../planning/routes/useUserRoutes';
import { useForecastFigure } from './chart/useForecastFigure';
import { useHeatmapType } from './chart/useForecastView';
import { imagery } from './imagery/texts';
import { meteogram } from './meteogram/texts';
import { openMeteogram, useMeteogram } from './meteogram/useMeteogram';
import { modelSpread, waveConfidence } from './models/texts';
import { timeline } from './modelTimeline/texts';
import { useModelTimeline } from './modelTimeline/useModelTimeline';
import { restoreWeather, subscribeToForecastSwitch } from './session';
import { forecast, weather } from './texts';
import { wholeChartFeature } from './wholeChartFeature';

/** Whether weather is on the chart: the forecast, or a GRIB file, which stays there while the forecast is switched off. */
function useIsOnChart() {
  const hasFile = useShown((s) => s.steps !== null); // time steps of the GRIB file in use
  return useOverlays((s) => s.showForecast) || hasFile;
}

/** Whether wind or waves are shown as colours, which need a scale. */
function useHasColours() {
  const isOnChart = useIsOnChart();
  return useHeatmapType() !== null && isOnChart;
}

/** Whether the time slider is shown: with weather on the chart, or with a routed passage, which shows the boat at that time. */
function useHasTime() {
  const hasPassage = useShown((s) => s.passage?.isRouted === true);
  const hasTimedLayer = useTimedLayers(({ layers }) => layers.length > 0);
  return useIsOnChart() || hasPassage || hasTimedLayer;
}

/** Forecasts and forecast files: on the chart, along the route and at single places. */
export const feature: Feature = {
  layers: [
    ...wholeChartFeature.layers,
    {
      id: 'forecast',
      order: 14,
      name: forecast.title,
      useShown: useIsOnChart,
      view: async () => (await import('./ForecastLayer')).ForecastLayer,
    },
    {
      id: 'forecastArea', // the frame of a drawn zone; also fetches a forecast if the visible waters have none
      order: 69,
      useShown: () => useOverlays((s) => s.showForecast),
      view: async () => (await import('./ForecastArea')).ForecastArea,
    },
    {
      id: 'satellite',
      order: 36,
      switch: {
        key: 'showSatellite',
        category: 'weather',
        icon: SatelliteDish,
        colour: '#93c5fd',
        label: imagery.layer,
        tooltip: imagery.layerTooltip,
      },
      view: async () => (await import('./imagery/SatelliteImageryLayer')).SatelliteImageryLayer,
    },
    {
      id: 'timelinePoint',
      order: 64,
      name: timeline.buttonLabel,
      useShown: () => useModelTimeline((s) => s.isOpen),
      view: async () => (await import('./modelTimeline/TimelinePoint')).TimelinePoint,
    },
    {
      id: 'modelSpread',
      order: 58,
      switch: {
        key: 'showModelSpread',
        category: 'weather',
        icon: GitCompareArrows,
        colour: '#059669',
        label: modelSpread.layer,
        tooltip: modelSpread.layerTooltip,
      },
      view: async () => (await import('./models/ModelSpreadLayer')).ModelSpreadLayer,
    },
    {
      id: 'waveConfidence',
      order: 77,
      switch: {
        key: 'showWaveModelComparison',
        category: 'weather',
        icon: ChartRadar,
        colour: '#4ade80',
        label: waveConfidence.layer,
        tooltip: waveConfidence.layerTooltip,
      },
      view: async () => (await import('./models/WaveConfidenceLayer')).WaveConfidenceLayer,
    },
  ],
  tabs: [{ id: 'route/weather', order: 3, label: weather.tab }],
  panels: [
    ...wholeChartFeature.panels,
    {
      id: 'zoneAnomalies',
      place: 'tab:zone/intelligence',
      order: 1,
      view: async () => (await import('./anomalies/WeatherAnomalyPanel')).ZoneAnomalies,
    },
    {
      id: 'zoneIntelligence',
      place: 'tab:zone/intelligence',
      order: 2,
      view: async () => (await import('./zone/ZoneIntelPanel')).ZoneIntelPanel,
    },
    {
      id: 'forecastButton',
      place: 'chart-buttons',
      order: 3,
      view: async () => (await import('./ForecastButton')).ForecastButton,
    },
    {
      id: 'forecast',
      place: 'chart',
      order: 1,
      icon: CloudSun,
      label: forecast.title,
      width: 500,
      tour: 'tour-forecast-panel',
      useShown: () => useOverlays((s) => s.showForecast),
      useFigure: useForecastFigure,
      tools: async () => (await import('./ForecastTools')).ForecastTools,
      view: async () => (await import('./WeatherPanel')).WeatherPanel,
    },
    {
      id: 'heatmapScale',
      place: 'chart-foot',
      order: 1.5,
      useShown: useHasColours,
      view: async () => (await import('./chart/HeatmapScale')).HeatmapScale,
    },
    {
      id: 'forecastTime',
      place: 'chart-foot',
      order: 2,
      useShown: useHasTime,
      view: async () => (await import('./ForecastTime')).ForecastTime,
    },
    {
      id: 'satellitePanel',
      place: 'chart',
      order: 18,
      icon: SatelliteDish,
      label: imagery.layer,
      width: 380,
      switch: 'showSatellite',
      view: async () => (await import('./imagery/SatelliteImageryPanel')).SatelliteImageryPanel,
    },
    {
      id: 'timelineButton',
      place: 'chart-foot',
      order: 1,
      useShown: () => !useHasTime(),
      view: async () => (await import('./modelTimeline/TimelineButton')).TimelineButton,
    },
    {
      id: 'timeline',
      place: 'window-bottom',
      order: 1,
      useShown: () => useModelTimeline((s) => s.isOpen),
      view: async () => (await import('./modelTimeline/ForecastTimelinePanel')).ForecastTimelinePanel,
    },
    {
      id: 'meteogram',
      place: 'over-chart',
      order: 20,
      useShown: () => useMeteogram((s) => s.place !== null),
      view: async () => (await import('./meteogram/MeteogramModal')).MeteogramModal,
    },
    {
      id: 'noRouteForWeather',
      place: 'tab:route/weather',
      order: 1,
      useShown: () => !useHasPassage(),
      view: async () => (await import('../planning/routes/NoRoute')).NoRoute,
    },
    {
      id: 'ensemble',
      place: 'tab:route/weather/watch',
      order: 2.4,
      view: async () => (await import('./ensemble/EnsemblePanel')).EnsemblePanel,
    },
    {
      // For a route with a single waypoint. With a passage, the same panel is in the tab 'route/weather/watch'.
      id: 'ensembleOfOnePlace',
      place: 'tab:route/weather',
      order: 0,
      useShown: () => !useHasPassage(),
      view: async () => (await import('./ensemble/EnsemblePanel')).EnsemblePanel,
    },
  ],
  cardViews: [
    {
      id: 'wind',
      order: 1,
      isOnTop: true,
      view: async () => (await import('./place/PlaceWind')).PlaceWind,
    },
  ],
  menu: [{ order: 3, label: meteogram.menuItem, icon: ChartSpline, choose: openMeteogram }],
  session: [...wholeChartFeature.session, restoreWeather, subscribeToForecastSwitch],
};
