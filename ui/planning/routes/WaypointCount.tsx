import { Button } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import styles from '../planning.module.css';
import { routeList } from './routeTexts';
import { activeRoute, useUserRoutes } from './useUserRoutes';

/** The number of waypoints of the active route in the top bar, with a button that removes them all. */
export function WaypointCount() {
  const t = useText();
  const count = useUserRoutes((s) => activeRoute(s)?.waypoints.length ?? 0);
  const { clearActiveRoute } = useUserRoutes.getState();
  if (count === 0) return null;
  return (
    <div className={styles.count}>
      {count} {t(count === 1 ? routeList.wpt : routeList.wpts)}
      <Tooltip content={t(routeList.clearHint)}>
        <Button size="compact-xs" variant="outline" color="red" onClick={clearActiveRoute}>
          {t(routeList.clear)}
        </Button>
      </Tooltip>
    </div>
  );
}
