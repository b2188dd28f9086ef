import { MessageSquareWarning, Radio } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { onChangeOf } from '../core/kit/reportFaults';
import { setOverlay, useOverlays } from '../core/session/overlays';
import { nav } from './texts';

/** Both switches open the same panel, at one of its two parts. */
function keepOneSwitch() {
  return onChangeOf(useOverlays, (now, before) => {
    if (!now.showNavWarnings || !now.showNavtex) return;
    if (!before.showNavtex) setOverlay('showNavWarnings', false);
    else if (!before.showNavWarnings) setOverlay('showNavtex', false);
  });
}

/** What the coast stations tell of dangers at sea. */
export const feature: Feature = {
  layers: [
    {
      id: 'navWarnings',
      order: 59,
      switch: {
        key: 'showNavWarnings',
        category: 'safety',
        order: 2,
        icon: MessageSquareWarning,
        colour: '#f97316',
        label: nav.navWarnings,
        tooltip: nav.navWarningsTooltip,
      },
      view: async () => (await import('./inForce/NavWarningsLayer')).NavWarningsLayer,
    },
  ],
  switches: [
    {
      key: 'showNavtex',
      category: 'safety',
      order: 3,
      icon: Radio,
      colour: '#22c55e',
      label: nav.navtex,
      tooltip: nav.navtexTooltip,
    },
  ],
  panels: [
    {
      id: 'navWarnings',
      place: 'chart',
      order: 59,
      useShown: () => useOverlays((s) => s.showNavWarnings || s.showNavtex),
      view: async () => (await import('./NavWarningsPanel')).NavWarningsPanel,
    },
  ],
  session: [
    keepOneSwitch,
    beginLater(async () => (await import('./inForce/loadNavWarnings')).openNavWarnings),
    beginLater(async () => (await import('./navtex/receiver')).openNavtexReceiver),
  ],
};
