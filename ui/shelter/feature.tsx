import { ShieldCheck } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { dismissAnchorage, useIsAtAnchor, useProtectionFigure } from './atAnchor/useAtAnchor';
import { shelter } from './texts';

/** Where wind and sea can't reach the boat. */
export const feature: Feature = {
  panels: [
    {
      id: 'atAnchor',
      place: 'chart',
      order: 5,
      icon: ShieldCheck,
      label: shelter.atAnchor,
      width: 360,
      useShown: useIsAtAnchor,
      useFigure: useProtectionFigure,
      close: dismissAnchorage,
      view: async () => (await import('./atAnchor/AtAnchorPanel')).AtAnchorPanel,
    },
  ],
  cardViews: [
    {
      id: 'protection',
      order: 10,
      view: async () => (await import('./protection/ProtectionInCard')).ProtectionInCard,
    },
  ],
  session: [beginLater(async () => (await import('./atAnchor/followAnchorage')).followAnchorage)],
};
