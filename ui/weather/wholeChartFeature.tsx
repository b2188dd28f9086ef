/*
 * Declares the chart layers for visibility, thunder, isobars, the synoptic chart and the split
 * screen, together with their panels, as one object checked against `Feature`. A layer and its
 * panels are tied together by the overlay key they share, not by references to each other.
 * Components are imported when `view` is called, which keeps their modules out of the initial
 * load. The `session` functions do nothing until they are called; from then on, switching on
 * either of two layers also sets `showForecast`.
 */
import { CloudFog, Columns2, Orbit, ScrollText, Target, Zap } from 'lucide-react';
import type { Feature } from '../core/feature';
import { setOverlay, useOverlays, whenSwitchedOn } from '../core/session/overlays';
import { thunder, visibility } from './fog/texts';
import { pressure } from './pressure/texts';
import { split } from './split/texts';

/** Entries for `session`: switch the forecast on together with these layers, which need its time slider. */
const withForecast = ['showSynoptic', 'showSplitScreen'].map(
  (key) => () => whenSwitchedOn(key, () => setOverlay('showForecast', true)),
);

/** The layers that draw the forecast of the whole visible chart, with their panels. Part of the weather feature. */
export const wholeChartFeature = {
  layers: [
    {
      id: 'visibility',
      order: 15,
      switch: {
        key: 'showVisibility',
        category: 'weather',
        icon: CloudFog,
        colour: '#94a3b8',
        label: visibility.layer,
        tooltip: visibility.layerTooltip,
      },
      // The import yields a module object, so the named component is picked from it before the
      // promise resolves.
      view: async () => (await import('./fog/VisibilityLayer')).VisibilityLayer,
    },
    {
      id: 'thunder',
      order: 70,
      switch: {
        key: 'showLightning',
        category: 'weather',
        icon: Zap,
        colour: '#eab308',
        label: thunder.layer,
        tooltip: thunder.layerTooltip,
        hint: thunder.zoomHint,
      },
      view: async () => (await import('./fog/ThunderstormRiskLayer')).ThunderstormRiskLayer,
    },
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
      // `withForecast` doesn't list this layer's key, so the coupling to `showForecast` here
      // doesn't cover the isobars.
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
    {
      id: 'splitScreen',
      order: 90,
      switch: {
        key: 'showSplitScreen',
        category: 'weather',
        icon: Columns2,
        colour: '#38bdf8',
        label: split.layer,
        tooltip: split.layerTooltip,
      },
      view: async () => (await import('./split/SplitScreenView')).SplitScreenView,
    },
  ],
  panels: [
    {
      id: 'isobarLegend',
      place: 'legends',
      order: 3,
      switch: 'showIsobars',
      // Bound to the isobars' key alone, unlike the analysis panel below, whose condition also
      // covers the synoptic chart.
      view: async () => (await import('./pressure/IsobarLegend')).IsobarLegend,
    },
    {
      id: 'isobarAnalysis',
      place: 'chart',
      order: 21,
      icon: ScrollText,
      label: pressure.analysis,
      width: 360,
      // The selector reduces both switches to one boolean, so adding the second layer to the first
      // leaves the result unchanged. As a hook it has to be called while rendering.
      useShown: () => useOverlays((s) => s.showIsobars || s.showSynoptic),
      view: async () => (await import('./pressure/IsobarAnalysisPanel')).IsobarAnalysisPanel,
    },
    {
      id: 'comparedView',
      place: 'chart',
      order: 22,
      icon: Columns2,
      label: split.secondaryView,
      width: 330,
      switch: 'showSplitScreen',
      // Uses the same key as the split screen layer, so one switch governs both the second view
      // and its toolbar.
      view: async () => (await import('./split/SplitViewToolbar')).SplitViewToolbar,
    },
  ],
  session: withForecast,
} satisfies Feature;
