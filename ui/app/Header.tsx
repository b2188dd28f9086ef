/*
 * Feeds the top bar with the chosen month and map style, and passes changes back through store
 * setters and actions. The buttons go in as a ready element and read the theme and night mode
 * themselves, so a change of either doesn't render the whole bar through its parent.
 */
import { Eye, Moon, Sun } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Boundary, ButtonFailed } from '../core/kit/Boundary';
import { IconButton } from '../core/kit/IconButton';
import { lazyView } from '../core/kit/lazyView';
import { desktopBridge } from '../core/net/desktopBridge';
import { setMonth, useMonth } from '../core/session/useMonth';
import * as actions from './actions';
import { PanelsAt } from './Registered';
import { useApp } from './state';
import { TopBar } from './TopBar';
import { nav } from './texts';

const DiscoveryToggleButton = lazyView(
  async () => (await import('./discovery/DiscoveryToggleButton')).DiscoveryToggleButton,
);

const ManualButton = lazyView(async () => (await import('./tools/ManualButton')).ManualButton);

/** Connects the top bar to the stores, and adds the buttons for theme, night mode and the discovery assistant. */
export function Header() {
  const month = useMonth((s) => s.month);
  const mapStyle = useApp((s) => s.mapStyle);
  return (
    <TopBar
      month={month}
      onMonthChange={setMonth}
      mapStyle={mapStyle}
      onMapStyleChange={actions.setMapStyle}
      actions={<HeaderButtons />}
    />
  );
}

function HeaderButtons() {
  const t = useText();
  const lightTheme = useApp((s) => s.lightTheme);
  const nightMode = useApp((s) => s.nightMode);
  // The theme button is left out at night, when `App` ignores `lightTheme` and a press would
  // change nothing visible. Its icon and label name the theme a press leads to: a moon while the
  // light theme is on. The manual button appears only without a desktop bridge, as the desktop
  // menu has its own entry for the manual.
  return (
    <>
      <PanelsAt place="top-bar" />
      {!nightMode && (
        <IconButton
          icon={lightTheme ? Moon : Sun}
          label={t(lightTheme ? nav.darkMode : nav.lightMode)}
          size={40}
          iconSize={20}
          onClick={actions.toggleTheme}
        />
      )}
      <IconButton
        icon={Eye}
        label={t(nightMode ? nav.nightOff : nav.nightOn)}
        size={40}
        iconSize={20}
        aria-pressed={nightMode}
        onClick={() => actions.setNightMode(!nightMode)}
      />
      <Boundary failed={ButtonFailed}>
        <DiscoveryToggleButton />
      </Boundary>
      {!desktopBridge() && (
        <Boundary failed={ButtonFailed}>
          <ManualButton />
        </Boundary>
      )}
    </>
  );
}
