import { ActionIcon } from '@mantine/core';
import { ChartSpline, PanelRightOpen, X } from 'lucide-react';
import { useMemo, useState } from 'react';
import type { LatLng } from '../../common/sphere';
import { useText } from '../core/i18n/texts';
import { Boundary } from '../core/kit/Boundary';
import { chartRoom, keepFree } from '../core/kit/floating';
import { IconButton } from '../core/kit/IconButton';
import { lazyView } from '../core/kit/lazyView';
import { PanelFailed } from '../core/kit/Panel';
import { common } from '../core/kit/texts';
import { UndoNotice } from '../core/kit/UndoNotice';
import { MapView } from '../core/map/MapView';
import { ApiUnavailableBanner } from '../core/net/ApiUnavailableBanner';
import { replaceOverlays, toggleOverlay, useOverlays } from '../core/session/overlays';
import { setChartPlace, useChartPlace } from '../core/session/useChartPlace';
import { useFlyTo } from '../core/session/useFlyTo';
import { openSidebar, useSidebar } from '../core/session/useSidebar';
import { SETTINGS_STORAGE_KEYS, useSetting } from '../core/settings/settings';
import { IsochroneLegend } from '../routing/IsochroneLegend';
import { useIsochroneRouting } from '../routing/useIsochroneRouting';
import { ForecastPanels } from '../weather/ForecastPanels';
import { MeteogramModal } from '../weather/meteogram/MeteogramModal';
import { meteogram } from '../weather/meteogram/texts';
import * as actions from './actions';
import { setForecastTime, setGribTimeStep, useForecastClock } from './clock';
import { menuItems } from './features';
import { CHART_NOTES_ID, ChartLayers } from './layers/ChartLayers';
import { LayersPanel } from './layers/LayersPanel';
import { LayerNotes } from './layers/layerStates';
import { MapButtons } from './MapButtons';
import { PanelsAt } from './Registered';
import styles from './shell.module.css';
import { useApp } from './state';
import { map, nav } from './texts';

const BarriersPanel = lazyView(async () => (await import('../routing/BarriersPanel')).BarriersPanel);

/** The chart and everything that floats over it; later pieces lie above earlier ones. */
export function ChartColumn() {
  const t = useText();
  const overlays = useOverlays();
  const hasRouting = useIsochroneRouting((s) => s.lastResult !== null);
  const showsRouting = hasRouting && overlays.showIsochrone;
  const helpVisible = useApp((s) => s.mapHelpVisible);
  const sidebarOpen = useSidebar((s) => s.isOpen);
  return (
    <main className={styles.chartColumn}>
      <div ref={chartRoom} className={styles.chartArea}>
        <Boundary>
          <Chart />
        </Boundary>
        <Boundary failed={PanelFailed}>
          <Forecast />
        </Boundary>
        <Boundary failed={PanelFailed}>
          <LayersPanel overlays={overlays} onOverlaysReplace={replaceOverlays} />
        </Boundary>
        {showsRouting && (
          <Boundary failed={PanelFailed}>
            <IsochroneLegend crowded={overlays.showForecast} />
          </Boundary>
        )}
        {overlays.showBarriers && (
          <Boundary failed={PanelFailed}>
            <BarriersPanel onClose={() => toggleOverlay('showBarriers')} />
          </Boundary>
        )}
        <PanelsAt place="chart" />
        <PanelsAt place="legends" />
        <MapButtons />
        <ApiUnavailableBanner />
        <div className={styles.chartNotes}>
          <div id={CHART_NOTES_ID} />
          <LayerNotes />
          <UndoNotice />
          {helpVisible && (
            <div className={styles.help}>
              {t(map.help)}
              <ActionIcon size={24} aria-label={t(common.close)} onClick={actions.dismissMapHelp}>
                <X size={14} />
              </ActionIcon>
            </div>
          )}
        </div>
        {!sidebarOpen && (
          <div className={styles.showSidebar} {...keepFree}>
            <IconButton
              icon={PanelRightOpen}
              label={t(nav.showSidebar)}
              size={36}
              iconSize={20}
              onClick={openSidebar}
            />
          </div>
        )}
      </div>
      <PanelsAt place="below-chart" />
    </main>
  );
}

function Forecast() {
  const showForecast = useOverlays((s) => s.showForecast);
  const clock = useForecastClock();
  return (
    <ForecastPanels
      showForecast={showForecast}
      {...clock}
      onTimeChange={setForecastTime}
      onGribTimeStepChange={setGribTimeStep}
    />
  );
}

function Chart() {
  const t = useText();
  const mapStyle = useApp((s) => s.mapStyle);
  const flyToTarget = useFlyTo((s) => s.target);
  const sidebarOpen = useSidebar((s) => s.isOpen);
  const { center, zoom } = useChartPlace.getState();
  const shomKey = useSetting(SETTINGS_STORAGE_KEYS.shomApiKey);
  const [meteogramAt, setMeteogramAt] = useState<LatLng | null>(null);
  const menu = useMemo(
    () => [
      ...menuItems.map(({ label, icon, choose }) => ({
        label: t(label),
        icon,
        choose: (lat: number, lng: number) => choose({ lat, lng }),
      })),
      {
        label: t(meteogram.menuItem),
        icon: ChartSpline,
        choose: (lat: number, lng: number) => setMeteogramAt({ lat, lng }),
      },
    ],
    [t],
  );
  return (
    <>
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
      {meteogramAt && <MeteogramModal {...meteogramAt} onClose={() => setMeteogramAt(null)} />}
    </>
  );
}
