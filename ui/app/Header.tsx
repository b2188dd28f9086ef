import { ActionIcon } from '@mantine/core';
import { Eye, Gauge, Moon, Sun } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { Tooltip } from '../core/kit/Tooltip';
import { setMonth, useMonth } from '../core/session/useMonth';
import { useInstruments } from '../onboard/signalk/useInstruments';
import { instruments } from '../onboard/texts';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import * as actions from './actions';
import styles from './shell.module.css';
import { useApp } from './state';
import { TopBar } from './TopBar';
import { nav } from './texts';

/** The top bar with the program's own tools in it. */
export function Header() {
  const month = useMonth((s) => s.month);
  const mapStyle = useApp((s) => s.mapStyle);
  const waypointCount = useUserRoutes((s) =>
    s.routes.reduce((sum, route) => sum + route.waypoints.length, 0),
  );
  return (
    <TopBar
      month={month}
      onMonthChange={setMonth}
      mapStyle={mapStyle}
      onMapStyleChange={actions.setMapStyle}
      waypointCount={waypointCount}
      onClearRoute={useUserRoutes.getState().clearActiveRoute}
      actions={<HeaderButtons />}
    />
  );
}

function InstrumentsButton() {
  const t = useText();
  const visible = useApp((s) => s.instrumentsVisible);
  const isLive = useInstruments((s) => s.status === 'connected');
  return (
    <Tooltip content={t(instruments.toggle)}>
      <ActionIcon
        size={40}
        className={styles.toolOn}
        aria-label={t(instruments.toggle)}
        aria-pressed={visible}
        onClick={actions.toggleInstruments}
      >
        <Gauge size={20} />
        {isLive && <span className={styles.live} />}
      </ActionIcon>
    </Tooltip>
  );
}

function HeaderButtons() {
  const t = useText();
  const lightTheme = useApp((s) => s.lightTheme);
  const nightMode = useApp((s) => s.nightMode);
  return (
    <>
      <InstrumentsButton />
      <IconButton
        icon={lightTheme ? Moon : Sun}
        label={t(lightTheme ? nav.darkMode : nav.lightMode)}
        size={40}
        iconSize={20}
        onClick={actions.toggleTheme}
      />
      <IconButton
        icon={Eye}
        label={t(nightMode ? nav.nightOff : nav.nightOn)}
        size={40}
        iconSize={20}
        className={styles.toolOn}
        aria-pressed={nightMode}
        onClick={() => actions.setNightMode(!nightMode)}
      />
    </>
  );
}
