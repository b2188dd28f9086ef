/*
 * Lets the user choose among the saved routes and start their preparation for use offline. The
 * choice is local state of the panel, while the routes and the running job come from shared
 * stores. The button hands the chosen routes to confirmAndPrepare, and while a job runs the button
 * gives way to the progress that Preparing shows. Where map tiles may not be fetched, a notice
 * tells what is available instead.
 */
import { Button, Group, Stack } from '@mantine/core';
import { ShipWheel } from 'lucide-react';
import { useState } from 'react';
import { TILE_CACHE } from '../../common/responseCaches';
import { formatCount } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import { Empty } from '../core/kit/phases';
import { Notice } from '../core/kit/signals';
import { useOfflineStatus } from '../core/net/useOfflineStatus';
import { showTab } from '../core/session/useSidebar';
import type { UserRoute } from '../planning/routes/userRoute';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { OpensOffline } from './OpensOffline';
import { confirmAndPrepare, Preparing } from './Preparing';
import { RouteOnBoard } from './RouteOnBoard';
import { mayFetchMap } from './routeTiles';
import { StorageSection } from './StorageSection';
import { offline as texts } from './texts';
import { useChartedWays } from './useChartedWays';
import { useOfflinePreparation } from './useOfflinePreparation';

/** Settings page: prepares routes for a passage without a network, and lists which data are stored for each. */
export function OfflinePanel() {
  const t = useText();
  const allRoutes = useUserRoutes((s) => s.routes);
  // Holds the routes that are switched off, not those that are on, so a route added later is
  // chosen from the start. The id of a deleted route may stay here without effect, because the
  // choice is filtered from the existing routes.
  const [deselectedIds, setDeselectedIds] = useState<ReadonlySet<string>>(new Set());
  const job = useOfflinePreparation((s) => s.job);
  // A route needs at least two waypoints to be listed. The filter is outside the store's selector,
  // because a selector that returns a new array each time would look like a change each time.
  const routes = allRoutes.filter(({ waypoints }) => waypoints.length > 1);
  const chosen = routes.filter(({ id }) => !deselectedIds.has(id));

  const toggle = (id: string) =>
    setDeselectedIds((before) => {
      // React compares state by identity, so a changed copy is needed for a new render.
      const next = new Set(before);
      // The delete returns false if the id wasn't in the set, and only then is it added: one call
      // switches either way.
      if (!next.delete(id)) next.add(id);
      return next;
    });

  return (
    <>
      <Section title={t(texts.title)}>
        <Stack gap="sm">
          <div>{t(texts.help)}</div>
          <OpensOffline />
          {routes.length === 0 && <Empty icon={ShipWheel}>{t(texts.noRouteError)}</Empty>}
          {routes.map((route) => (
            <RouteOnBoard
              key={route.id}
              route={route}
              isChosen={!deselectedIds.has(route.id)}
              onToggle={() => toggle(route.id)}
            />
          ))}
          {routes.length > 0 && !mayFetchMap() && <ChartsWithoutTiles routes={routes} />}
          {!job && (
            <Group>
              <Button
                variant="filled"
                color="blue"
                disabled={chosen.length === 0 || !('serviceWorker' in navigator)}
                onClick={() => confirmAndPrepare(chosen)}
              >
                {t(texts.prepareButton)}
              </Button>
            </Group>
          )}
          <Preparing />
        </Stack>
      </Section>
      <StorageSection />
    </>
  );
}

/** Lists the charts that are available at sea when the map services forbid preloading tiles. */
function ChartsWithoutTiles({ routes }: { routes: readonly UserRoute[] }) {
  const t = useText();
  // Counts as 0 until there are statistics for the tile cache.
  const seenTiles = useOfflineStatus((s) => s.cacheStats?.[TILE_CACHE] ?? 0);
  const ways = useChartedWays(routes, 'shown');
  // A chart that several routes use counts once: charts A, B for one way and B, C for another give
  // 3. Without ways the set is empty and the count 0.
  const count = new Set(ways?.flatMap(({ charts }) => [...charts])).size;
  return (
    <Notice
      signal="info"
      title={t(texts.coverageTiles)}
      action={
        <Button size="xs" onClick={() => showTab('config/charts')}>
          {t(texts.catalogue)}
        </Button>
      }
    >
      {t(texts.chartsWithoutTiles)}
      <ul style={{ margin: 0, paddingLeft: 16 }}>
        <li>{t(texts.ownCharts, { count })}</li>
        <li>{t(texts.seenTiles, { tiles: formatCount(seenTiles) })}</li>
        <li>{t(texts.builtInCoast)}</li>
      </ul>
    </Notice>
  );
}
