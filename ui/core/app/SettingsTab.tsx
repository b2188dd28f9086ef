import { BackupButtons } from '../settings/BackupButtons';
import { SettingsPanel } from '../settings/SettingsPanel';
import { setNightBrightness, setNightMode } from './actions';
import { useApp } from './state';

export function SettingsTab() {
  const nightMode = useApp((s) => s.nightMode);
  const nightBrightness = useApp((s) => s.nightBrightness);
  return (
    <SettingsPanel
      hosted={{ offline: () => <BackupButtons /> }}
      nightMode={nightMode}
      onNightModeChange={setNightMode}
      nightBrightness={nightBrightness}
      onNightBrightnessChange={setNightBrightness}
    />
  );
}
