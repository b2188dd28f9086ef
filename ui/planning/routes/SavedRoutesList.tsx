/*
 * Shows the routes of the store as rows to choose, rename, reorder, share, hide and delete. The
 * rows write their changes straight to the store, and the list itself remembers just which row is
 * being renamed. The pencil sets that id, the row then swaps its button for a text field, and the
 * end of the renaming clears it. Lengths are summed from the ways round land kept in another
 * store, so they appear once those are known. The header's button and the rows save GPX files
 * through the same helper.
 */
import { Button, Group } from '@mantine/core';
import {
  ArrowUpDown,
  Check,
  Eye,
  EyeOff,
  FileDown,
  Pencil,
  Plus,
  Route as RouteIcon,
  Share2,
  Trash2,
} from 'lucide-react';
import { useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatCount } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { isTouched } from '../../core/kit/isTouched';
import kit from '../../core/kit/kit.module.css';
import { Row, RowButton } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import { RowsInSight } from '../../core/kit/RowsInSight';
import { ReorderHandle, useReordering } from '../../core/kit/reordering';
import { Tooltip } from '../../core/kit/Tooltip';
import { useCopy } from '../../core/kit/useCopy';
import { showWay } from '../../core/session/useFlyTo';
import { reportProblem } from '../../core/store/problems';
import { exportRouteGpx } from '../export/routeExports';
import { routeToExport } from '../export/routeToExport';
import { routeStats } from '../export/texts';
import { GpxImportButton } from '../gpx/GpxImportButton';
import { ClosedLegsMark } from '../passage/ClosedLegsNotice';
import { sailedLegNm, useSafeLegs } from '../passage/useSafeLegs';
import styles from '../planning.module.css';
import { linkedPassage } from './linkedPassage';
import { NameField } from './NameField';
import { publicAddress } from './publicAddress';
import { routeList } from './routeTexts';
import { buildRouteShareLink } from './shareLink';
import { shownWaypoint } from './shownWaypoint';
import { planner } from './texts';
import { routeName, type UserRoute } from './userRoute';
import { activeRoute, useUserRoutes } from './useUserRoutes';

/** A row's height, see `kit.module.css`, with its border for the place to drop. */
const ROW_PX = 38;

/** The sailor's routes. The chosen one is active: routing, statistics and exports use it. */
export function SavedRoutesList() {
  const t = useText();
  const routes = useUserRoutes((s) => s.routes);
  const activeRouteId = useUserRoutes((s) => s.activeRouteId);
  // May be missing. The button for the GPX export needs an active route with at least one
  // waypoint.
  const active = useUserRoutes(activeRoute);
  // Taken without a subscription, so the selectors above decide which changes in the store redraw
  // the list.
  const { createRoute, reorderRoutes } = useUserRoutes.getState();
  // One row at most is renamed at a time, and null means none. It is an id and not an index, so
  // the field stays with its route when the order changes.
  const [renamedId, setRenamedId] = useState<string | null>(null);
  const dragProps = useReordering(reorderRoutes);
  // A single route has nowhere to go, so it gets neither a handle nor dragging. The row being
  // renamed can't be dragged either, which leaves pointer movements in its field to the text.
  const canReorder = routes.length > 1;
  return (
    <Section
      title={`${t(routeList.myRoutes)} (${routes.length})`}
      note={
        <Group gap="sm">
          <GpxImportButton />
          {active && active.waypoints.length > 0 && (
            <Button
              size="xs"
              leftSection={<FileDown size={14} aria-hidden />}
              onClick={() => saveGpx(active)}
            >
              {t(routeStats.exportGpx)}
            </Button>
          )}
          <Tooltip content={t(routeList.newRoute)}>
            <Button size="xs" leftSection={<Plus size={14} aria-hidden />} onClick={() => createRoute()}>
              {t(routeList.new)}
            </Button>
          </Tooltip>
        </Group>
      }
    >
      {routes.length === 0 ? (
        <Empty icon={RouteIcon}>{t(isTouched() ? routeList.pressNewThen : routeList.clickNewThen)}</Empty>
      ) : (
        <div className={styles.routes}>
          <RowsInSight items={routes.map((route, i) => ({ route, i }))} heightPx={ROW_PX}>
            {({ route, i }) => (
              <div key={route.id} {...dragProps(i, canReorder && renamedId !== route.id)}>
                <Row
                  chosen={route.id === activeRouteId}
                  actions={<RouteActions route={route} onRename={() => setRenamedId(route.id)} />}
                >
                  <div className={styles.main}>
                    {canReorder && (
                      <ReorderHandle
                        label={t(routeList.dragToReorder)}
                        index={i}
                        count={routes.length}
                        onReorder={reorderRoutes}
                      />
                    )}
                    <ClosedLegsMark route={route} />
                    <RouteName
                      route={route}
                      isRenaming={renamedId === route.id}
                      onEnd={() => setRenamedId(null)}
                    />
                  </div>
                </Row>
              </div>
            )}
          </RowsInSight>
        </div>
      )}
    </Section>
  );
}

/** The length of a route as it will be sailed; 0 until its ways round land are known. */
function useSailedNm(route: UserRoute): number {
  const { waypoints } = route;
  const ways = useSafeLegs((s) => s.waysOf(route));
  // `slice(1)` shifts the list by one, so `to` is `waypoints[i + 1]` and `ways[i]` belongs to the
  // leg from `waypoints[i]` to it. Three waypoints A, B and C give A to B with `ways[0]` plus B to
  // C with `ways[1]`. With fewer than two waypoints nothing is added and the length stays 0, which
  // hides it in the row.
  return useMemo(
    () =>
      ways
        ? waypoints.slice(1).reduce((nm, to, i) => nm + sailedLegNm(waypoints[i] as LatLng, to, ways[i]), 0)
        : 0,
    [waypoints, ways],
  );
}

interface RouteNameProps {
  route: UserRoute;
  isRenaming: boolean;
  /** Ends the renaming. */
  onEnd: () => void;
}

/** The button with a route's name, which makes it the active one, or the field to rename it. */
function RouteName({ route, isRenaming, onEnd }: RouteNameProps) {
  const t = useText();
  const { setActiveRouteId, renameRoute } = useUserRoutes.getState();
  const isActive = useUserRoutes((s) => s.activeRouteId === route.id);
  const distanceNm = useSailedNm(route);
  // Not a toggle: pressing the route that is already active sets the same id and calls `showWay`
  // again.
  const choose = () => {
    setActiveRouteId(route.id);
    showWay(route.waypoints);
  };
  // This return has to stay below the hooks, since React needs the same hooks in the same order
  // whether or not the row is being renamed.
  if (isRenaming) {
    // The field begins with the stored name, while the button shows the result of `routeName` or a
    // text for unnamed routes. That way the substitute text doesn't get into the field and can't
    // be saved as a name.
    return <NameField name={route.name} onRename={(name) => renameRoute(route.id, name)} onEnd={onEnd} />;
  }
  return (
    <RowButton aria-pressed={isActive} onClick={choose}>
      <span className={styles.dot} style={{ background: route.color }} />
      <span className={styles.name}>{routeName(route) || t(planner.unnamedRoute)}</span>
      {distanceNm > 0 && <span className={kit.soft}>{formatCount(distanceNm)} NM</span>}
    </RowButton>
  );
}

async function saveGpx(route: UserRoute) {
  // Preparing the route takes time and may yield nothing, in which case no file is saved.
  const exported = await routeToExport(route);
  if (exported) await exportRouteGpx(exported);
}

/** Copies a link to the route. If the page has no public address, it saves the route as a GPX file instead. */
function ShareButton({ route }: { route: UserRoute }) {
  const t = useText();
  const { copied, copy } = useCopy();
  const address = publicAddress();
  // Comes after the hooks for the same reason as in `RouteName`. From here on `address` is known
  // to be filled, which `share` relies on.
  if (!address)
    return <IconButton icon={FileDown} label={t(routeList.saveGpx)} onClick={() => saveGpx(route)} />;
  const share = async () => {
    const name = routeName(route);
    // The link gets the waypoints as the waypoint list shows them, with the current texts, and not
    // as they are stored.
    const waypoints = route.waypoints.map((waypoint) => shownWaypoint(route, waypoint, t));
    // `copy` tells by its result whether it worked. A failure is reported with the route's id in
    // its own id, which keeps the reports of two routes apart.
    if (!(await copy(buildRouteShareLink(address, name, waypoints, linkedPassage(route)))))
      reportProblem({ id: `share:${route.id}`, text: routeList.notCopied, values: { name } });
  };
  return (
    <IconButton
      icon={copied ? Check : Share2}
      color={copied ? 'green' : undefined}
      label={t(copied ? routeList.linkCopied : routeList.shareRoute)}
      onClick={share}
    />
  );
}

/**
 * Renaming, reversing and sharing are offered for the active route only, the last two from two
 * waypoints on, because a single point has no direction and no leg. Hiding and deleting work on
 * each row without choosing the route first.
 */
function RouteActions({ route, onRename }: { route: UserRoute; onRename: () => void }) {
  const t = useText();
  const isActive = useUserRoutes((s) => s.activeRouteId === route.id);
  const { reverseRoute, toggleVisibility, deleteRoute } = useUserRoutes.getState();
  return (
    <div className={styles.actions}>
      {isActive && <IconButton icon={Pencil} label={t(routeList.rename)} onClick={onRename} />}
      {isActive && route.waypoints.length > 1 && (
        <>
          <IconButton
            icon={ArrowUpDown}
            label={t(routeList.reverseRoute)}
            onClick={() => reverseRoute(route.id)}
          />
          <ShareButton route={route} />
        </>
      )}
      <IconButton
        icon={route.visible ? Eye : EyeOff}
        label={t(route.visible ? routeList.hideOnMap : routeList.showOnMap)}
        onClick={() => toggleVisibility(route.id)}
      />
      <IconButton icon={Trash2} label={t(routeList.deleteRoute)} onClick={() => deleteRoute(route.id)} />
    </div>
  );
}
