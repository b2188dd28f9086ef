import { Button } from '@mantine/core';
import { Undo2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../core/i18n/texts';
import { type LostRoute, lostRoute, withRouteBack } from './lostRoute';
import { planner as texts } from './texts';
import { isSimulationRoute, useUserRoutes } from './useUserRoutes';

const SHOWN_MS = 15_000;

/** One press deletes a waypoint or a whole route. For a while, one more brings it back. */
export function UndoRemoval({ className }: { className?: string }) {
  const t = useText();
  const [lost, setLost] = useState<LostRoute | null>(null);
  useEffect(
    () =>
      useUserRoutes.subscribe((now, before) => {
        const gone = now.routes !== before.routes && lostRoute(before, now);
        if (gone && !isSimulationRoute(gone.route)) setLost(gone);
      }),
    [],
  );
  useEffect(() => {
    if (!lost) return;
    const timer = setTimeout(() => setLost(null), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [lost]);
  if (!lost) return null;
  const { route, waypointsLost } = lost;
  return (
    <div className={className} role="status">
      {waypointsLost === undefined
        ? t(texts.routeDeleted, { name: route.name })
        : t(texts.waypointsRemoved, { name: route.name, count: waypointsLost })}
      <Button
        size="xs"
        leftSection={<Undo2 size={14} aria-hidden />}
        onClick={() => {
          useUserRoutes.setState((now) => withRouteBack(now, lost));
          setLost(null);
        }}
      >
        {t(texts.undo)}
      </Button>
    </div>
  );
}
