/*
 * Fills the settings panel with parts from other areas of the program, so that the panel itself
 * need not import them. Each entry of `hosted` is a function that returns the part for one
 * section. Night mode and its brightness are read from the app's store and changed through its
 * actions.
 */
import { lazyView } from '../core/kit/lazyView';
import { flyTo } from '../core/session/useFlyTo';
import { BackupButtons } from '../core/settings/BackupButtons';
import { SettingsPanel } from '../core/settings/SettingsPanel';
import { SETTINGS_STORAGE_KEYS } from '../core/settings/settings';
import { SignalKDiscoveryPanel } from '../onboard/signalk/SignalKDiscoveryPanel';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { setNightBrightness, setNightMode } from './actions';
import { useApp } from './state';

const MBTilesManager = lazyView(async () => (await import('../charts/MBTilesManager')).MBTilesManager);
const ServicesPanel = lazyView(async () => (await import('../core/services/ServicesPanel')).ServicesPanel);

export function SettingsTab() {
  const nightMode = useApp((s) => s.nightMode);
  const nightBrightness = useApp((s) => s.nightBrightness);
  // The backup buttons get only the number of routes, not the routes themselves.
  const routeCount = useUserRoutes((s) => s.routes.length);
  return (
    <SettingsPanel
      hosted={{
        offline: () => <BackupButtons routeCount={routeCount} />,
        // The discovery panel does not save a chosen address itself: `fill` receives it together
        // with the key of the setting it belongs to.
        boat: (fill) => (
          <SignalKDiscoveryPanel onConnect={(url) => fill(SETTINGS_STORAGE_KEYS.signalKEndpoint, url)} />
        ),
        charts: () => <MBTilesManager onFlyTo={flyTo} />,
        diagnostics: () => <ServicesPanel />,
      }}
      nightMode={nightMode}
      onNightModeChange={setNightMode}
      nightBrightness={nightBrightness}
      onNightBrightnessChange={setNightBrightness}
    />
  );
}
