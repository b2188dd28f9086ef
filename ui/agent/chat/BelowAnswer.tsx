import { Button } from '@mantine/core';
import { Route } from 'lucide-react';
import { useMemo } from 'react';
import { selectCatalogRoute } from '../../catalogue/choose';
import { routeName } from '../../catalogue/names';
import { ROUTES } from '../../catalogue/passages';
import { useText } from '../../core/i18n/texts';
import { ProposedRoutes } from '../plan/ProposedRoutes';
import { closed, findRouteIdsInText, parseRouteBlocks } from '../plan/proposals';
import styles from './agent.module.css';

/** What an answer offers to do: the routes that it proposes, else the catalogue's passages that it names. */
export function BelowAnswer({ answer, isWhole }: { answer: string; isWhole: boolean }) {
  const proposed = useMemo(() => parseRouteBlocks(isWhole ? closed(answer) : answer), [answer, isWhole]);
  return proposed.length > 0 ? <ProposedRoutes routes={proposed} /> : <NamedPassages answer={answer} />;
}

function NamedPassages({ answer }: { answer: string }) {
  const t = useText();
  const ids = useMemo(() => findRouteIdsInText(answer), [answer]);
  const passages = ids.flatMap((id) => {
    const route = ROUTES.find((one) => one.id === id || one.variants.some((variant) => variant.id === id));
    return route ? [{ id, route }] : [];
  });
  if (passages.length === 0) return null;
  return (
    <div className={styles.known}>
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
