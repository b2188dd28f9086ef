import { Button } from '@mantine/core';
import { Route } from 'lucide-react';
import { useMemo } from 'react';
import { routeName } from '../../catalogue/names';
import { ROUTES } from '../../catalogue/passages';
import { selectCatalogRoute } from '../../catalogue/selectCatalogRoute';
import { useText } from '../../core/i18n/texts';
import { ProposedRoutes } from '../plan/ProposedRoutes';
import { closeLastBlock, findRouteIdsInText, parseRouteBlocks } from '../plan/proposals';
import styles from './agent.module.css';

/** Buttons below a reply: for the routes that it proposes, else for the catalogue passages that it names. */
export function AnswerActions({ reply, isWhole }: { reply: string; isWhole: boolean }) {
  const proposedRoutes = useMemo(
    () => parseRouteBlocks(isWhole ? closeLastBlock(reply) : reply),
    [reply, isWhole],
  );
  return proposedRoutes.length > 0 ? (
    <ProposedRoutes routes={proposedRoutes} />
  ) : (
    <NamedPassages reply={reply} />
  );
}

function NamedPassages({ reply }: { reply: string }) {
  const t = useText();
  const ids = useMemo(() => findRouteIdsInText(reply), [reply]);
  const passages = ids.flatMap((id) => {
    const route = ROUTES.find(
      ({ id: routeId, variants }) => routeId === id || variants.some((variant) => variant.id === id),
    );
    return route ? [{ id, route }] : [];
  });
  if (passages.length === 0) return null;
  return (
    <div className={styles.chips}>
      {passages.map(({ id, route }) => (
        <Button
          key={id}
          size="xs"
          leftSection={<Route size={14} aria-hidden />}
          onClick={() => selectCatalogRoute(route.id, id === route.id ? null : id)}
        >
          {`${id} · ${routeName(route, t)}`}
        </Button>
      ))}
    </div>
  );
}
