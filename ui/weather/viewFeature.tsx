/*
 * Declares the isobar and synoptic chart layers, and two panels that go with them, as plain data
 * checked against `Feature`. Components are reached through dynamic imports, so their modules are
 * requested when `view` is called and not when this object is created. The `session` entry couples
 * two switches: turning the synoptic chart on turns the forecast on too.
 */
import { Orbit, Target } from 'lucide-react';
import type { Feature } from '../core/feature';
import { setOverlay, useOverlays, whenSwitchedOn } from '../core/session/overlays';
import { pressure } from './pressure/texts';

/** A weather chart comes with the forecast's time. */
const followSynopticSwitch = () => whenSwitchedOn('showSynoptic', () => setOverlay('showForecast', true));

/** What is drawn from the one grid of all that the chart shows. It is a part of the weather's feature. */
export const viewFeature = {
  layers: [
    {
      id: 'isobars',
      order: 56,
      switch: {
        key: 'showIsobars',
        category: 'weather',
        icon: Target,
        colour: '#a78bfa',
        label: pressure.isobars,
        tooltip: pressure.isobarsTooltip,
      },
      view: async () => (await import('./pressure/IsobarLayer')).IsobarLayer,
    },
    {
      id: 'synoptic',
      order: 57,
      switch: {
        key: 'showSynoptic',
        category: 'weather',
        icon: Orbit,
        colour: '#818cf8',
        label: pressure.synoptic,
        tooltip: pressure.synopticTooltip,
      },
      view: async () => (await import('./pressure/SynopticChartLayer')).SynopticChartLayer,
    },
  ],
  panels: [
    {
      id: 'isobarLegend',
      place: 'legends',
      order: 3,
      switch: 'showIsobars',
      view: async () => (await import('./pressure/IsobarLegend')).IsobarLegend,
    },
    {
      id: 'isobarAnalysis',
      place: 'chart',
      order: 21,
      // Two layers share this panel, so it needs a condition over both switches where the legend
      // gets by with a single key. It stays shown until both are off.
      useShown: () => useOverlays((s) => s.showIsobars || s.showSynoptic),
      view: async () => (await import('./pressure/IsobarAnalysisPanel')).IsobarAnalysisPanel,
    },
  ],
  session: [followSynopticSwitch],
} satisfies Feature;
