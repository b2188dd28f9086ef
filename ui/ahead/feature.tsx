import { Smile } from 'lucide-react';
import type { Feature } from '../core/feature';
import { useBoat } from '../core/session/useBoat';
import { followOtherWindows } from '../core/store/smallStore';
import { forActiveRoute, forPassageAhead } from '../planning/routes/forActiveRoute';
import { useHasPassage } from '../planning/routes/useUserRoutes';
import { hasWatchNews, isWatchWanted, useRouteWatch, WATCH_KEY } from './danger/useRouteWatch';
import { useShownAlert } from './danger/useShownAlert';
import { comfort, tabs } from './texts';

const useHasFindings = () => useRouteWatch((s) => s.findings !== null);

/** Whether to look for a gale on the active route, because the watch doesn't. */
function useIsUnwatched(): boolean {
  const hasPassage = useHasPassage();
  const isSimulated = useBoat((s) => s.isSimulated);
  return useRouteWatch((s) => !s.isRunning) && hasPassage && !isSimulated;
}

/** Resumes the route watch after a restart, and switches it with that of other windows. Returns the clean-up. */
function followRouteWatch(): () => void {
  let isClosed = false;
  const follow = async () => {
    const isWanted = () => isWatchWanted.read() ?? false;
    if (isWanted() === useRouteWatch.getState().isRunning) return;
    const { startRouteWeatherMonitor, stopRouteWeatherMonitor } = await import('./danger/routeMonitor');
    if (isClosed || isWanted() === useRouteWatch.getState().isRunning) return;
    if (isWanted()) startRouteWeatherMonitor({ isRestart: true });
    else stopRouteWeatherMonitor();
  };
  void follow();
  const unsubscribe = followOtherWindows(WATCH_KEY, () => void follow());
  return () => {
    isClosed = true;
    unsubscribe();
  };
}

/** The weather that the boat will meet on the active route, compared with the sailor's limits and monitored. */
export const feature: Feature = {
  layers: [
    {
      id: 'comfort',
      order: 66,
      switch: {
        key: 'showComfort',
        category: 'routing',
        icon: Smile,
        colour: '#4ade80',
        label: comfort.layer,
        tooltip: comfort.layerTooltip,
      },
      view: async () => (await import('./comfort/SeaComfortOverlay')).SeaComfortOverlay,
    },
    {
      id: 'weatherAlert',
      order: 67,
      useShown: () => useShownAlert((s) => s.alert !== null),
      view: async () => (await import('./danger/WeatherAlertLayer')).WeatherAlertLayer,
    },
    {
      id: 'noWeatherWatch', // a notice that a gale lies ahead and the watch is off
      order: 79.6,
      useShown: useIsUnwatched,
      view: async () => (await import('./watch/NoWeatherWatchNote')).NoWeatherWatchNote,
    },
  ],
  tabs: [
    { id: 'route/weather/watch', order: 1, label: tabs.watch, useShown: useHasPassage },
    { id: 'route/weather/baro', order: 4, label: tabs.barometer, useShown: useHasPassage },
    { id: 'route/weather/sea', order: 3, label: tabs.sea, useShown: useHasPassage },
  ],
  panels: [
    {
      id: 'routeWatchButton',
      place: 'top-bar',
      order: 40,
      view: async () => (await import('./danger/WatchButton')).WatchButton,
    },
    {
      id: 'routeWatch',
      place: 'sidebar',
      order: 1,
      useShown: () => useRouteWatch(hasWatchNews),
      view: async () => (await import('./danger/RouteAlertStrip')).RouteAlertStrip,
    },
    {
      id: 'routeAlerts',
      place: 'tab:route/stats/weather',
      order: 2,
      view: async () =>
        forPassageAhead((await import('./danger/RouteWeatherAlertsPanel')).RouteWeatherAlertsPanel),
    },
    {
      id: 'routeWatchState',
      place: 'tab:route/weather/watch',
      order: 1,
      useShown: useHasPassage,
      view: async () => (await import('./watch/PredictiveWeatherPanel')).PredictiveWeatherPanel,
    },
    {
      id: 'watchWindows',
      place: 'tab:route/weather/watch',
      order: 2.1,
      useShown: useHasFindings,
      view: async () => (await import('./watch/WeatherWindows')).WeatherWindows,
    },
    {
      id: 'watchProfile',
      place: 'tab:route/weather/watch',
      order: 2.2,
      useShown: useHasFindings,
      view: async () => (await import('./watch/WatchProfile')).WatchProfile,
    },
    {
      id: 'comingDays',
      place: 'tab:route/weather/watch',
      order: 2,
      view: async () => forPassageAhead((await import('./watch/WatchAlerts')).WatchAlerts),
    },
    {
      id: 'seaState',
      place: 'tab:route/weather/sea',
      order: 1,
      view: async () => forPassageAhead((await import('./sea/SeaStatePanel')).SeaStatePanel),
    },
    {
      id: 'passageWeather',
      place: 'tab:route/weather/watch',
      order: 2.5,
      view: async () => (await import('./timeline/RouteWeatherTimelinePanel')).RouteWeatherTimelinePanel,
    },
    {
      id: 'barometer',
      place: 'tab:route/weather/baro',
      order: 3,
      view: async () => forActiveRoute((await import('./barometer/RouteBarometer')).RouteBarometer),
    },
  ],
  session: [followRouteWatch],
};
