import { useMemo } from 'react';
import { middleOf } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { voyageName } from '../names';
import { OCEANS } from '../oceans';
import { findDavivuById, routesOf } from '../passages';
import { useSelectedPassageRoute } from '../useSelectedPassageRoute';
import type { DrawnWay } from './paintWays';
import { WaysOnChart } from './WaysOnChart';

/**
 * Map layer: the passages of the catalogue's open voyage, each by its first variant, which is the usual one. An opened
 * passage is left out, because `RouteVariantLayer` draws it. The code calls a voyage a "davivu".
 */
export function DavivuLayer() {
  const t = useText();
  const { selectedDavivuId, selectedRouteId } = useSelectedPassageRoute();
  const plan = findDavivuById(selectedDavivuId);
  const ways = useMemo(
    () =>
      plan
        ? routesOf(plan).flatMap(({ id, variants: [variant] }): DrawnWay[] =>
            variant && id !== selectedRouteId
              ? [{ variant, colour: OCEANS[plan.ocean].colour, label: id, isChosen: false }]
              : [],
          )
        : [],
    [plan, selectedRouteId],
  );
  const title = useMemo(() => {
    const [first, ...rest] = ways.flatMap(({ variant }) => variant.waypoints);
    if (!plan || !first || selectedRouteId) return undefined;
    return {
      text: voyageName(plan, t),
      colour: OCEANS[plan.ocean].colour,
      position: middleOf([first, ...rest]),
    };
  }, [plan, selectedRouteId, ways, t]);
  return <WaysOnChart ways={ways} title={title} />;
}
