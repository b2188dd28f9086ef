import { useMemo } from 'react';
import { middleOf } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { voyageName } from '../names';
import { OCEANS } from '../oceans';
import { findDavivuById, routesOf } from '../passages';
import { useSelectedPassageRoute } from '../selection';
import type { DrawnWay } from './paintWays';
import { WaysOnChart } from './WaysOnChart';

/** All passages of the opened voyage by their usual ways, with its name. */
export function DavivuLayer() {
  const t = useText();
  const plan = findDavivuById(useSelectedPassageRoute((s) => s.selectedDavivuId));
  const ways = useMemo(
    () =>
      plan
        ? routesOf(plan).flatMap(({ id, variants: [variant] }): DrawnWay[] =>
            variant ? [{ variant, colour: OCEANS[plan.ocean].colour, label: id, isChosen: false }] : [],
          )
        : [],
    [plan],
  );
  const title = useMemo(() => {
    const [first, ...rest] = ways.flatMap(({ variant }) => variant.waypoints);
    if (!plan || !first) return undefined;
    return { text: voyageName(plan, t), colour: OCEANS[plan.ocean].colour, at: middleOf([first, ...rest]) };
  }, [plan, ways, t]);
  return <WaysOnChart ways={ways} title={title} />;
}
