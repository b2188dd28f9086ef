/*
 * Shows the active route's waypoints as rows that write their changes straight to the store. The
 * list holds what the rows share: which one is being renamed and how many are rendered. Long lists
 * grow in batches, as an empty last item notices that the end is near and asks for more. Closed
 * legs are found for the whole route at once, and each warning then goes to the row where its leg
 * ends.
 */
import { MapPin, Pencil, Trash2 } from 'lucide-react';
import { memo, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { formatLatLng2 } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { isTouched } from '../../core/kit/isTouched';
import kit from '../../core/kit/kit.module.css';
import { Row, RowButton } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import { ReorderHandle, useReordering } from '../../core/kit/reordering';
import { StateMark } from '../../core/kit/signals';
import { flyTo } from '../../core/session/useFlyTo';
import { ClosedLegsNotice } from '../passage/ClosedLegsNotice';
import { type ClosedLeg, legName } from '../passage/closedLegs';
import { crossedText } from '../passage/dangerTexts';
import { useClosedLegs } from '../passage/useClosedLegs';
import styles from '../planning.module.css';
import { WaypointDetails } from '../waypoint/WaypointDetails';
import { NameField } from './NameField';
import { NextHarbourButton } from './NextHarbourButton';
import { lineThrough } from './routeLines';
import { legCheck, routeList } from './routeTexts';
import { shownWaypoint } from './shownWaypoint';
import { routeName, type UserRoute, type UserWaypoint } from './userRoute';
import { activeRoute, useUserRoutes } from './useUserRoutes';

/** Number of rows that are rendered at first, and added each time the list is scrolled to its end. */
const ROWS_PER_BATCH = 50;

/** The list of the active route's waypoints, to rename, reorder and remove them. */
export function WaypointListEditor() {
  const route = useUserRoutes(activeRoute);
  return route && <Waypoints route={route} />;
}

/** A warning above the waypoint at the end of a closed leg. */
function ClosedLegMark({ closed }: { closed: readonly ClosedLeg[] }) {
  const t = useText();
  // The entries passed in belong to the same leg, so the first is enough for its name, while
  // `crossedText` gets all of them to tell what is crossed.
  const [leg] = closed;
  if (!leg) return null;
  return (
    <span className={styles.closedLeg}>
      <StateMark condition="failed">
        {t(legCheck.legCrosses, { leg: legName(leg), what: crossedText(closed, t) })}
      </StateMark>
    </span>
  );
}

function Waypoints({ route }: { route: UserRoute }) {
  const t = useText();
  const { id, waypoints } = route;
  const { reorderWaypoints } = useUserRoutes.getState();
  const [renamedId, setRenamedId] = useState<string | null>(null);
  // With 120 waypoints this goes from 50 to 100 to 150. `slice` then stops at 120, and the item
  // that asks for more is no longer rendered.
  const [rowCount, setRowCount] = useState(ROWS_PER_BATCH);
  const dragProps = useReordering((from, to) => reorderWaypoints(id, from, to));
  // Leg `i - 1` ends at waypoint `i`. Leg 0 is therefore reported above the second waypoint, and
  // the first row, which would need leg -1, has no warning.
  const { affected } = useClosedLegs(waypoints);
  // The line may have fewer points than the route has waypoints. In that case a note above the
  // list gives the number of points.
  const lineCount = useMemo(() => lineThrough(waypoints).length, [waypoints]);
  return (
    <Section title={t(routeList.waypoints)} note={routeName(route)}>
      <ClosedLegsNotice route={route} />
      {lineCount < waypoints.length && (
        <p className={kit.note}>{t(routeList.marksOnly, { number: lineCount })}</p>
      )}
      {waypoints.length === 0 && (
        <Empty icon={MapPin}>{t(isTouched() ? routeList.holdToAdd : routeList.clickMapToAdd)}</Empty>
      )}
      <ol className={`${styles.list} ${styles.waypoints}`}>
        {waypoints.slice(0, rowCount).map((waypoint, i) => (
          <li key={waypoint.id} {...dragProps(i, renamedId !== waypoint.id)}>
            <ClosedLegMark closed={affected.filter(({ legIndex }) => legIndex === i - 1)} />
            <WaypointRow
              routeId={id}
              waypoint={waypoint}
              shownName={shownWaypoint(route, waypoint, t).name}
              note={shownWaypoint(route, waypoint, t).note}
              index={i}
              count={waypoints.length}
              isRenaming={renamedId === waypoint.id}
              onRename={setRenamedId}
            />
          </li>
        ))}
        {rowCount < waypoints.length && (
          <ListEnd key={rowCount} onNear={() => setRowCount(rowCount + ROWS_PER_BATCH)} />
        )}
      </ol>
      <NextHarbourButton />
    </Section>
  );
}

/** Calls `onNear` when the list is scrolled to within 600 pixels of its end. */
function ListEnd({ onNear }: { onNear: () => void }) {
  const end = useRef<HTMLLIElement>(null);
  // Calls the latest `onNear` without being a dependency of the effect, so a new function on each
  // render doesn't set up a new observer.
  const notifyNear = useEffectEvent(onNear);
  // Runs once for each mounted item. An observer reports the state at its start and then only
  // changes, so an end that is still near after a batch would stay silent. The `key` with the row
  // count prevents this: each batch mounts a new item, whose new observer reports again.
  useEffect(() => {
    // The margin extends the area of the surrounding tab panel, so rows are added before the end
    // is in sight. Without such a panel `closest` gives null and the browser's viewport is used.
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.some((entry) => entry.isIntersecting)) notifyNear();
      },
      { root: end.current?.closest('[role=tabpanel]'), rootMargin: '600px' },
    );
    if (end.current) observer.observe(end.current);
    return () => observer.disconnect();
  }, []);
  return <li ref={end} aria-hidden />;
}

interface WaypointRowProps {
  routeId: string;
  waypoint: UserWaypoint;
  /**
   * Can differ from `waypoint.name`, which is what the field edits. Name and note are passed as
   * two strings because `memo` compares props by identity, and an object built anew on each render
   * would defeat it.
   */
  shownName: string | undefined;
  note: string | undefined;
  index: number;
  /**
   * Counts all waypoints of the route and not just the rendered rows.
   */
  count: number;
  isRenaming: boolean;
  /** Called with the waypoint's id to start renaming it, and with null to stop. */
  onRename: (waypointId: string | null) => void;
}

/** Memoised, because an imported track has hundreds of rows. */
const WaypointRow = memo((props: WaypointRowProps) => {
  const { routeId, waypoint, shownName, note, index, count, isRenaming, onRename } = props;
  const t = useText();
  const { removeWaypoint, renameWaypoint, reorderWaypoints } = useUserRoutes.getState();
  // A waypoint without a name starts with an empty field. As `NameField` ignores blank input, a
  // name can be replaced there but not removed.
  const { id, name, lat, lng } = waypoint;
  return (
    <Row
      actions={
        <div className={styles.actions}>
          <IconButton icon={Pencil} label={t(routeList.rename)} onClick={() => onRename(id)} />
          <IconButton
            icon={Trash2}
            label={t(routeList.removeWaypoint)}
            onClick={() => removeWaypoint(routeId, id)}
          />
        </div>
      }
    >
      <div className={styles.main}>
        <ReorderHandle
          label={t(routeList.dragToReorder)}
          index={index}
          count={count}
          onReorder={(from, to) => reorderWaypoints(routeId, from, to)}
        />
        <span className={styles.number}>{index + 1}</span>
        {isRenaming ? (
          <NameField
            name={name ?? ''}
            onRename={(newName) => renameWaypoint(routeId, id, newName)}
            onEnd={() => onRename(null)}
          />
        ) : (
          <RowButton onClick={() => flyTo(lat, lng)}>
            <span className={shownName ? styles.name : `${styles.name} ${kit.soft}`}>
              {shownName || t(routeList.unnamed)}
            </span>
            <span className={kit.soft}>{formatLatLng2(lat, lng)}</span>
          </RowButton>
        )}
      </div>
      {note && <p className={styles.note}>{note}</p>}
      <WaypointDetails waypoint={waypoint} />
    </Row>
  );
});
