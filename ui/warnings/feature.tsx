import { MessageSquareWarning, Radio } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { openPanel } from '../core/session/chartPanels';
import { setOverlay, useOverlays, whenSwitchedOn } from '../core/session/overlays';
import { useWarningsFigure } from './inForce/useWarningsFigure';
import { nav } from './texts';

const PANEL_ID = 'warningsAndNavtex';

/** Opens the panel at its NAVTEX decoder. Switches the warnings off, because while they are on it opens at their list. */
function openDecoder() {
  setOverlay('showNavWarnings', false);
  openPanel(PANEL_ID);
}

function closePanel() {
  setOverlay('showNavWarnings', false);
  setOverlay('showNavtex', false);
}

/** Navigational warnings on the chart and in a list, and NAVTEX messages. */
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
    // NAVTEX messages are only in the panel, so this switch has no layer. It opens the panel.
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
      id: PANEL_ID,
      place: 'chart',
      order: 12,
      icon: MessageSquareWarning,
      label: nav.head,
      width: 384,
      useShown: () => useOverlays((s) => s.showNavWarnings || s.showNavtex),
      useFigure: useWarningsFigure,
      close: closePanel,
      view: async () => (await import('./NavWarningsPanel')).NavWarningsPanel,
    },
  ],
  session: [
    () => whenSwitchedOn('showNavWarnings', () => setOverlay('showNavtex', false)),
    () => whenSwitchedOn('showNavtex', openDecoder),
    beginLater(async () => (await import('./inForce/loadNavWarnings')).openNavWarnings),
    beginLater(async () => (await import('./navtex/receiver')).openNavtexReceiver),
  ],
};
