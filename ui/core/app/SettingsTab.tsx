/*
 * Fills the settings panel with the night settings from the store, and with two views that it
 * hosts but that belong elsewhere.
 */
import { SignalKDiscoveryPanel } from '../../onboard/SignalKDiscoveryPanel';
import { BackupButtons } from '../settings/BackupButtons';
import { SettingsPanel } from '../settings/SettingsPanel';
import { SETTINGS_STORAGE_KEYS } from '../settings/settings';
import { setNightBrightness, setNightMode } from './actions';
import { useApp } from './state';

export function SettingsTab() {
  const nightMode = useApp((s) => s.nightMode);
  const nightBrightness = useApp((s) => s.nightBrightness);
  return (
    <SettingsPanel
      hosted={{
        offline: () => <BackupButtons />,
        // The address chosen in the discovery panel goes through `fill` into the field with this
        // key, rather than directly into a store.
        boat: (fill) => (
          <SignalKDiscoveryPanel onConnect={(url) => fill(SETTINGS_STORAGE_KEYS.signalKEndpoint, url)} />
        ),
      }}
      nightMode={nightMode}
      onNightModeChange={setNightMode}
      nightBrightness={nightBrightness}
      onNightBrightnessChange={setNightBrightness}
    />
  );
}
