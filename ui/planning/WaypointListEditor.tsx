import { MapPin, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { Row } from '../core/kit/lists';
import { Section } from '../core/kit/Panel';
import { Empty } from '../core/kit/phases';
import { formatLatLng2 } from './format';
import { NameField } from './NameField';
import styles from './planning.module.css';
import { ReorderHandle, useReordering } from './reordering';
import { planner } from './texts';
import type { UserWaypoint } from './userRoute';
import { activeRoute, useUserRoutes } from './useUserRoutes';

interface WaypointListEditorProps {
  onFlyTo: (lat: number, lng: number) => void;
}

/** The waypoints of the active route. */
export function WaypointListEditor({ onFlyTo }: WaypointListEditorProps) {
  const t = useText();
  const route = useUserRoutes(activeRoute);
  const { reorderWaypoints, removeWaypoint } = useUserRoutes.getState();
  const [renamed, setRenamed] = useState<string | null>(null);
  const reorder = (from: number, to: number) => route && reorderWaypoints(route.id, from, to);
  const dragging = useReordering(reorder);
  if (!route) return null;
  const { waypoints } = route;
  return (
    <Section title={t(planner.waypoints)} note={route.name}>
      {waypoints.length === 0 && <Empty icon={MapPin}>{t(planner.clickMapToAdd)}</Empty>}
      <ol className={styles.list}>
        {waypoints.map((waypoint, i) => (
          <li key={waypoint.id} {...dragging(i, renamed !== waypoint.id)}>
            <Row
              actions={
                <div className={styles.actions}>
                  <IconButton
                    icon={Pencil}
                    label={t(planner.rename)}
                    onClick={() => setRenamed(waypoint.id)}
                  />
                  <IconButton
                    icon={Trash2}
                    label={t(planner.removeWaypoint)}
                    onClick={() => removeWaypoint(route.id, waypoint.id)}
                  />
                </div>
              }
            >
              <div className={styles.main}>
                <ReorderHandle
                  label={t(planner.dragToReorder)}
                  index={i}
                  count={waypoints.length}
                  onReorder={reorder}
                />
                <span className={styles.number}>{i + 1}</span>
                {renamed === waypoint.id ? (
                  <WaypointNameField routeId={route.id} waypoint={waypoint} onEnd={() => setRenamed(null)} />
                ) : (
                  <button
                    type="button"
                    className={styles.choose}
                    onClick={() => onFlyTo(waypoint.lat, waypoint.lng)}
                  >
                    <span className={waypoint.name ? styles.name : `${styles.name} ${styles.soft}`}>
                      {waypoint.name || t(planner.unnamed)}
                    </span>
                    <span className={styles.soft}>{formatLatLng2(waypoint.lat, waypoint.lng)}</span>
                  </button>
                )}
              </div>
            </Row>
          </li>
        ))}
      </ol>
    </Section>
  );
}

interface WaypointNameFieldProps {
  routeId: string;
  waypoint: UserWaypoint;
  onEnd: () => void;
}

function WaypointNameField({ routeId, waypoint, onEnd }: WaypointNameFieldProps) {
  const { renameWaypoint } = useUserRoutes.getState();
  const rename = (name: string) => renameWaypoint(routeId, waypoint.id, name);
  return <NameField name={waypoint.name ?? ''} onRename={rename} onEnd={onEnd} />;
}
