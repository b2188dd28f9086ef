/*
 * Draws the whole window: the wizard until onboarding is completed, then the header, the chart and
 * the sidebar. The components select fields from the shared store and pass them down as
 * properties, while the callbacks write to that store, so a change comes back as a new render.
 * Small components keep subscriptions narrow: a new forecast hour, for instance, doesn't redraw
 * the header. Mounting `App` opens the session, and unmounting it runs the session's clean-up.
 */
import { ActionIcon, MantineProvider } from '@mantine/core';
import { ChartSpline, Eye, MapPinPlus, Moon, PanelRightOpen, Sun, X } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useUserRoutes } from '../../planning/useUserRoutes';
import { ForecastPanels } from '../../weather/ForecastPanels';
import { MeteogramModal } from '../../weather/meteogram/MeteogramModal';
import { meteogram } from '../../weather/meteogram/texts';
import { useText } from '../i18n/texts';
import { lazyView } from '../kit/lazyView';
import { QuestionDialog } from '../kit/questions';
import { Tooltip } from '../kit/Tooltip';
import { common } from '../kit/texts';
import { theme, variables } from '../kit/theme';
import { MapView } from '../map/MapView';
import { ApiUnavailableBanner } from '../net/ApiUnavailableBanner';
import { desktopBridge } from '../net/desktopBridge';
import { OfflineBanner } from '../net/OfflineBanner';
import { LayersPanel } from '../settings/LayersPanel';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../settings/settings';
import * as actions from './actions';
import { ChartLayers } from './layers';
import { MapButtons } from './MapButtons';
import { MenuBar } from './MenuBar';
import { Notices } from './Notices';
import { useOnboarding } from './onboarding/useOnboarding';
import { Sidebar } from './Sidebar';
import { openSession } from './session';
import styles from './shell.module.css';
import { useApp } from './state';
import { TopBar } from './TopBar';
import { map, nav } from './texts';

/**
 * The dynamic import requests the wizard's code through this function, so a user who has completed
 * onboarding doesn't need it.
 */
const OnboardingWizard = lazyView(
  async () => (await import('./onboarding/OnboardingWizard')).OnboardingWizard,
);

/** The window: notices, top bar, and below it the chart beside the sidebar. */
export function App() {
  // One selector per field: the store also holds the map's centre and zoom, and selecting the
  // whole state would redraw the window at each move of the chart.
  const lightTheme = useApp((s) => s.lightTheme);
  const nightMode = useApp((s) => s.nightMode);
  const nightBrightness = useApp((s) => s.nightBrightness);
  const onboarded = useOnboarding((s) => s.completed);
  // Read without subscribing, since only the function is needed and no value that changes.
  const { skipOnboarding } = useOnboarding.getState();
  // `openSession` returns its clean-up, so it can be the effect itself. The empty list runs it
  // once per mount, after the first render.
  useEffect(openSession, []);
  useEffect(() => {
    // Set on the root element, so that style rules anywhere in the page can read it. The effect
    // runs again only when the brightness changes.
    document.documentElement.style.setProperty('--night-brightness', String(nightBrightness));
  }, [nightBrightness]);
  // The two classes are independent. With the dark theme at night the result holds just
  // `theme-night`; by day with the dark theme it is blank.
  const themes = `${lightTheme ? 'theme-light' : ''} ${nightMode ? 'theme-night' : ''}`;
  return (
    <MantineProvider
      theme={theme}
      cssVariablesResolver={variables}
      forceColorScheme={lightTheme ? 'light' : 'dark'}
    >
      <div className={`${styles.window} ${themes}`}>
        <Filters />
        {desktopBridge() && <MenuBar />}
        <OfflineBanner />
        <Notices />
        {onboarded ? (
          <Layout />
        ) : (
          <OnboardingWizard onComplete={actions.completeOnboardingWithSettings} onSkip={skipOnboarding} />
        )}
        <QuestionDialog />
      </div>
    </MantineProvider>
  );
}

/**
 * Mounted only after onboarding, so the chart and the sidebar don't run behind the wizard.
 */
function Layout() {
  return (
    <>
      <Header />
      <div className={styles.main}>
        <ChartColumn />
        <SidebarWhenOpen />
      </div>
    </>
  );
}

/** The colour filters that the style sheets name. */
function Filters() {
  // Zero size and absolute position take the element out of the layout, while its filters can
  // still be referenced by id. Both work in sRGB because SVG's default, linear RGB, would give
  // other colours for the same numbers. At night the weights .7, .15 and .15 add up to 1, so white
  // becomes full red and pure green a red of .15. The chart filter turns white into about (.06,
  // .11, .17), nearly black, and black into the offsets (.78, .83, .89), a light grey-blue.
  return (
    <svg width="0" height="0" style={{ position: 'absolute' }} aria-hidden="true">
      {/* Turns the whole window red, charts and dialogs included. */}
      <filter id="night" colorInterpolationFilters="sRGB">
        <feColorMatrix values=".7 .15 .15 0 0  0 0 0 0 0  0 0 0 0 0  0 0 0 1 0" />
      </filter>
      {/* Turns the street map's sea, land and woods into those of the dark chart, and its black names light. */}
      <filter id="dark-chart" colorInterpolationFilters="sRGB">
        <feColorMatrix values=".825 -1.258 -.287 0 .78  .826 -1.164 -.379 0 .83  .78 -1.285 -.217 0 .89  0 0 0 1 0" />
      </filter>
    </svg>
  );
}

function Header() {
  const month = useApp((s) => s.month);
  const mapStyle = useApp((s) => s.mapStyle);
  // Adds up the waypoints of all routes: routes with 3 and 5 give 8. The selector returns a plain
  // number, so moving a waypoint doesn't redraw the header as long as the sum stays the same.
  const waypointCount = useUserRoutes((s) =>
    s.routes.reduce((sum, route) => sum + route.waypoints.length, 0),
  );
  return (
    <TopBar
      month={month}
      onMonthChange={actions.setMonth}
      mapStyle={mapStyle}
      onMapStyleChange={actions.setMapStyle}
      waypointCount={waypointCount}
      onClearRoute={useUserRoutes.getState().clearActiveRoute}
      actions={<HeaderButtons />}
    />
  );
}

function HeaderButtons() {
  const t = useText();
  const lightTheme = useApp((s) => s.lightTheme);
  const nightMode = useApp((s) => s.nightMode);
  // Names what a press will do, not the present state: in the light theme the label offers the
  // dark one. This local `theme` hides the imported Mantine theme within the function.
  const theme = t(lightTheme ? nav.darkMode : nav.lightMode);
  const night = t(nightMode ? nav.nightOff : nav.nightOn);
  return (
    <>
      <Tooltip content={theme}>
        <ActionIcon size={40} aria-label={theme} onClick={actions.toggleTheme}>
          {lightTheme ? <Moon size={20} /> : <Sun size={20} />}
        </ActionIcon>
      </Tooltip>
      <Tooltip content={night}>
        <ActionIcon
          size={40}
          className={styles.toolOn}
          aria-label={night}
          aria-pressed={nightMode}
          onClick={() => actions.setNightMode(!nightMode)}
        >
          <Eye size={20} />
        </ActionIcon>
      </Tooltip>
    </>
  );
}

function ChartColumn() {
  const t = useText();
  // The whole object, because `LayersPanel` needs every switch. `toggleOverlay` makes a new object
  // rather than changing this one; a change in place would go unnoticed here.
  const overlays = useApp((s) => s.overlays);
  const helpVisible = useApp((s) => s.mapHelpVisible);
  const sidebarOpen = useApp((s) => s.sidebarOpen);
  return (
    <main className={styles.chartColumn}>
      <Chart />
      {overlays.showForecast && <Forecast />}
      <LayersPanel
        overlays={overlays}
        onOverlayToggle={actions.toggleOverlay}
        onOverlaysReplace={actions.replaceOverlays}
      />
      <MapButtons />
      <ApiUnavailableBanner />
      {helpVisible && (
        <div className={styles.help}>
          {t(map.help)}
          <ActionIcon size={24} aria-label={t(common.close)} onClick={actions.dismissMapHelp}>
            <X size={14} />
          </ActionIcon>
        </div>
      )}
      {!sidebarOpen && (
        <div className={styles.showSidebar}>
          <Tooltip content={t(nav.showSidebar)}>
            <ActionIcon size={36} aria-label={t(nav.showSidebar)} onClick={actions.openSidebar}>
              <PanelRightOpen size={20} />
            </ActionIcon>
          </Tooltip>
        </div>
      )}
    </main>
  );
}

/**
 * A component of its own, so that stepping through the hours redraws the forecast and not the
 * entire chart column.
 */
function Forecast() {
  const today = useApp((s) => s.today);
  const forecastDay = useApp((s) => s.forecastDay);
  const forecastHour = useApp((s) => s.forecastHour);
  // An index into the weather file's `timeSteps`, not a time.
  const gribTimeStep = useApp((s) => s.gribTimeStep);
  return (
    <ForecastPanels
      today={today}
      forecastDay={forecastDay}
      forecastHour={forecastHour}
      onTimeChange={actions.setForecastTime}
      gribTimeStep={gribTimeStep}
      onGribTimeStepChange={actions.setGribTimeStep}
    />
  );
}

function Chart() {
  const t = useText();
  const mapStyle = useApp((s) => s.mapStyle);
  const flyToTarget = useApp((s) => s.flyToTarget);
  const sidebarOpen = useApp((s) => s.sidebarOpen);
  // Read without subscribing: the map reports its moves into these same fields, and a subscription
  // would redraw this component for each of them.
  const { mapCenter, mapZoom } = useApp.getState();
  // Where the meteogram is open; null while it is closed. No other component needs it, so it stays
  // out of the store.
  const [meteogramAt, setMeteogramAt] = useState<LatLng | null>(null);
  // Keeps the same array between renders, so that `MapView` gets a new menu only when `t` changes.
  const menu = useMemo(
    () => [
      { label: t(map.addWaypoint), icon: MapPinPlus, choose: actions.addWaypoint },
      {
        label: t(meteogram.menuItem),
        icon: ChartSpline,
        // React keeps the setter the same for the component's lifetime, so it needn't be listed as
        // a dependency.
        choose: (lat: number, lng: number) => setMeteogramAt({ lat, lng }),
      },
    ],
    [t],
  );
  return (
    <>
      <MapView
        initialCenter={mapCenter}
        initialZoom={mapZoom}
        mapStyle={mapStyle}
        shomKey={readSetting(SETTINGS_STORAGE_KEYS.shomApiKey, '')}
        flyToTarget={flyToTarget}
        onMapCenterChange={actions.setMapCenter}
        onMapZoomChange={actions.setMapZoom}
        menu={menu}
        sidebarOpen={sidebarOpen}
      >
        <ChartLayers />
      </MapView>
      {meteogramAt && <MeteogramModal {...meteogramAt} onClose={() => setMeteogramAt(null)} />}
    </>
  );
}

function SidebarWhenOpen() {
  // A closed sidebar is unmounted, not hidden: state kept inside its components is lost unless it
  // lives in a store.
  return useApp((s) => s.sidebarOpen) && <Sidebar />;
}
