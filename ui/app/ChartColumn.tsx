/*
 * Lays out the chart with the buttons, notes, panels and banners around it, and connects the map
 * to the stores. The column itself follows only what decides which extras are visible, while the
 * inner chart component follows what the map needs. The map reports its position back to the store
 * that gave it its starting position. An error in the chart is caught around the chart alone, so
 * the buttons and notes beside it stay usable.
 */
import { ActionIcon } from '@mantine/core';
import { PanelRightOpen, X } from 'lucide-react';
import { useMemo } from 'react';
import { useText } from '../core/i18n/texts';
import { Boundary, PartFailed, type PartFailure } from '../core/kit/Boundary';
import {
  chartButtonsRef,
  chartFootRef,
  chartRoomRef,
  firstNote,
  keepFree,
  largeButtons,
  lastNote,
} from '../core/kit/chartRoom';
import { IconButton, WarningSign } from '../core/kit/IconButton';
import { isTouched } from '../core/kit/isTouched';
import { lazyView } from '../core/kit/lazyView';
import { chartNotesRef } from '../core/kit/placeNotes';
import { common } from '../core/kit/texts';
import { UndoNotice } from '../core/kit/UndoNotice';
import { CHART_NOTES_ID } from '../core/map/ChartNote';
import { MapView } from '../core/map/MapView';
import { useToolWithPointer } from '../core/map/useChartTool';
import { ApiUnavailableBanner } from '../core/net/ApiUnavailableBanner';
import { desktopBridge } from '../core/net/desktopBridge';
import { OfflineBanner } from '../core/net/OfflineBanner';
import { useChartPanels } from '../core/session/chartPanels';
import { setChartPlace, useChartPlace } from '../core/session/useChartPlace';
import { useFlyTo } from '../core/session/useFlyTo';
import { openSidebar, useSidebar } from '../core/session/useSidebar';
import { SETTINGS_STORAGE_KEYS, useSetting } from '../core/settings/settings';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import * as actions from './actions';
import { menuItems } from './features';
import { ChartLayers } from './layers/ChartLayers';
import { LayerNotes } from './layers/layerStates';
import { ChartPanels } from './panels/ChartPanels';
import { PanelsAt } from './Registered';
import styles from './shell.module.css';
import { useApp } from './state';
import { useHasAlarm } from './tabStates';
import { map, nav } from './texts';

/**
 * Rendered only where there is a desktop bridge, so a plain browser never mounts it.
 */
const AssetSyncBanner = lazyView(async () => (await import('./assets/AssetSyncBanner')).AssetSyncBanner);

/**
 * The chart and everything that floats over it. The `--layer-` variables in `theme.css` decide what lies on top, not the order
 * here.
 */
export function ChartColumn() {
  const t = useText();
  const tool = useToolWithPointer();
  // A route without waypoints doesn't count: with `[{ waypoints: [] }]` this is false and the help
  // stays. The selector returns a boolean, so adding a second waypoint doesn't render the column
  // again.
  const hasWaypoints = useUserRoutes((s) => s.routes.some(({ waypoints }) => waypoints.length > 0));
  // Compares inside the selector, so changing from one open panel to another causes no new render
  // here.
  const isPanelOpen = useChartPanels((s) => s.open !== null);
  // The help explains how to set waypoints. It is hidden once there are any, and while a tool or an open panel needs the chart.
  const helpVisible = useApp((s) => s.mapHelpVisible) && !hasWaypoints && tool === null && !isPanelOpen;
  const sidebarOpen = useSidebar((s) => s.isOpen);
  // The refs are imported, not created here, so other modules share them. This works for one
  // mounted column at a time, since a second would take them over. The `div` with `CHART_NOTES_ID`
  // gets no children from here and stays mounted even when empty, so that its id can be found at
  // any time.
  return (
    <main className={styles.chartColumn}>
      <div ref={chartRoomRef} className={styles.chartArea}>
        <Boundary failed={ChartFailed}>
          <Chart />
        </Boundary>
        <ChartPanels />
        <PanelsAt place="over-chart" />
        <div ref={chartButtonsRef} className={styles.mapButtons} {...keepFree} {...largeButtons}>
          <PanelsAt place="chart-buttons" />
        </div>
        <div ref={chartNotesRef} className={styles.chartNotes}>
          <Boundary>
            <ApiUnavailableBanner />
          </Boundary>
          <div id={CHART_NOTES_ID} {...firstNote} />
          <div {...firstNote}>
            <UndoNotice />
          </div>
          <LayerNotes />
          {helpVisible && (
            <div className={styles.help} {...lastNote}>
              {t(isTouched() ? map.helpForFingers : map.help)}
              <ActionIcon size={24} aria-label={t(common.close)} onClick={actions.dismissMapHelp}>
                <X size={14} />
              </ActionIcon>
            </div>
          )}
          <Boundary>
            <OfflineBanner />
          </Boundary>
          {desktopBridge() && (
            <Boundary>
              <AssetSyncBanner />
            </Boundary>
          )}
        </div>
        <div ref={chartFootRef} className={styles.foot}>
          <PanelsAt place="chart-foot" />
        </div>
        {!sidebarOpen && <ShowSidebar />}
      </div>
      <PanelsAt place="below-chart" />
    </main>
  );
}

/** The button that opens the sidebar. It warns if a tab in the sidebar needs attention. */
function ShowSidebar() {
  const t = useText();
  // This component is mounted only while the sidebar is closed, so the alarm state is followed
  // here only for that time.
  const hasAlarm = useHasAlarm();
  const label = t(nav.showSidebar);
  // The alarm is also put into the label as a word, because the sign alone would tell a screen
  // reader nothing certain.
  return (
    <div className={styles.showSidebar} {...keepFree}>
      <IconButton
        icon={PanelRightOpen}
        label={hasAlarm ? `${label}, ${t(common.alarm)}` : label}
        tooltipAt="top" // the MOB button is below
        size={36}
        iconSize={20}
        onClick={openSidebar}
      >
        {hasAlarm && <WarningSign signal="danger" />}
      </IconButton>
    </div>
  );
}

/**
 * Takes the place of the chart when it fails. The boundary's details go on unchanged to
 * `PartFailed`; only the wrapper for the layout is added.
 */
function ChartFailed(failure: PartFailure) {
  return (
    <div className={styles.chartFailed}>
      <PartFailed {...failure} />
    </div>
  );
}

function Chart() {
  const t = useText();
  const mapStyle = useApp((s) => s.mapStyle);
  const flyToTarget = useFlyTo((s) => s.target);
  const shomKey = useSetting(SETTINGS_STORAGE_KEYS.shomApiKey);
  const sidebarOpen = useSidebar((s) => s.isOpen);
  // Read without subscribing. `setChartPlace` writes to this store when the map's place changes,
  // and a subscription would render the chart again each time. The values are only a start: if the
  // chart is mounted again, it begins at the last stored place.
  const { center, zoom } = useChartPlace.getState();
  // Keeps the same array from render to render until `t` changes, so that `MapView` gets a new
  // menu only when the labels may differ.
  const menu = useMemo(
    () =>
      menuItems.map(({ label, icon, choose }) => ({
        label: t(label),
        icon,
        // The map passes two numbers, latitude first, but the menu items expect one object:
        // `choose(48, -4)` becomes `choose({ lat: 48, lng: -4 })`.
        choose: (lat: number, lng: number) => choose({ lat, lng }),
      })),
    [t],
  );
  return (
    <MapView
      initialCenter={center}
      initialZoom={zoom}
      mapStyle={mapStyle}
      shomKey={shomKey}
      flyToTarget={flyToTarget}
      onPlaceChange={setChartPlace}
      menu={menu}
      sidebarOpen={sidebarOpen}
    >
      <ChartLayers />
    </MapView>
  );
}
