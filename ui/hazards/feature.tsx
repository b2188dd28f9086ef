/*
 * Declares the layers, panels and session hooks of the moving hazards as plain data, with no
 * drawing code of its own. The switch keys hold the parts together: a layer defines a key such as
 * `showOrcas`, and panels and session hooks refer to it by the same string. Each view is a
 * function that imports its component when called, so the code of a hazard isn't loaded along with
 * this list.
 */
import { Fish, Leaf, ShieldAlert, Tornado, WavesArrowUp } from 'lucide-react';
import type { Feature } from '../core/feature';
import { whenSwitchedOn } from '../core/session/overlays';
import { showSea } from '../core/session/useFlyTo';
import { cycloneLayer, leeShoreLayer, orcaLayer, sargassumLayer, steepSeaLayer } from './texts';

/** Hazards that move or change: cyclones, lee shores, steep seas, orcas and sargassum. */
export const feature: Feature = {
  layers: [
    {
      id: 'sargassum',
      order: 15.8, // images, below all marks
      switch: {
        key: 'showSargassum',
        category: 'safety',
        order: 5,
        icon: Leaf,
        colour: '#a3e635',
        label: sargassumLayer.layer,
        tooltip: sargassumLayer.tooltip,
      },
      // The import has to stay inside the function: a static one at the top would load the overlay
      // together with this list.
      view: async () => (await import('./sargassum/SargassumOverlay')).SargassumOverlay,
    },
    {
      id: 'orcas',
      order: 28,
      switch: {
        key: 'showOrcas',
        category: 'safety',
        order: 6,
        icon: Fish,
        colour: '#a78bfa',
        label: orcaLayer.layer,
        tooltip: orcaLayer.tooltip,
        hint: orcaLayer.hint,
        hintWarns: true,
      },
      view: async () => (await import('./orcas/OrcaOverlay')).OrcaOverlay,
    },
    {
      id: 'leeShore',
      order: 31,
      switch: {
        key: 'showLeeShore',
        category: 'safety',
        order: 7,
        icon: ShieldAlert,
        colour: '#ef4444',
        label: leeShoreLayer.layer,
        tooltip: leeShoreLayer.tooltip,
        hint: leeShoreLayer.hint,
        hintWarns: true,
      },
      view: async () => (await import('./leeShore/LeeShoreOverlay')).LeeShoreOverlay,
    },
    {
      id: 'windAgainstCurrent',
      order: 78,
      switch: {
        key: 'showWindAgainstCurrent',
        category: 'currents',
        order: 8,
        icon: WavesArrowUp,
        colour: '#f59e0b',
        label: steepSeaLayer.layer,
        tooltip: steepSeaLayer.tooltip,
        hint: steepSeaLayer.hint,
        hintWarns: true,
      },
      // It shares order 8 with the cyclones, but its switch is in the category of the currents,
      // not in that of safety.
      view: async () => (await import('./steepSea/WindAgainstCurrentOverlay')).WindAgainstCurrentOverlay,
    },
    {
      id: 'cyclones',
      order: 29,
      switch: {
        key: 'showTropicalCyclones',
        category: 'safety',
        order: 8,
        icon: Tornado,
        colour: '#f87171',
        label: cycloneLayer.layer,
        tooltip: cycloneLayer.tooltip,
      },
      // Listed last, yet its order of 29 lies between the orcas at 28 and the lee shore at 31: the
      // sequence in the array is not the order given.
      view: async () => (await import('./cyclones/CycloneLayer')).CycloneLayer,
    },
  ],
  panels: [
    {
      id: 'orcas',
      place: 'legends',
      order: 31,
      switch: 'showOrcas',
      // The id repeats that of the layer, but what ties the legend to it is the switch. Whoever
      // renames the key must change it in the layer, here and in the session hook below.
      view: async () => (await import('./orcas/OrcaLegend')).OrcaLegend,
    },
    {
      id: 'sargassum',
      place: 'chart',
      order: 19,
      icon: Leaf,
      label: sargassumLayer.layer,
      width: 320,
      switch: 'showSargassum',
      // Unlike the legends, this panel is placed on the chart and brings its own icon, label and
      // width. Icon and label are those of the layer's switch.
      view: async () => (await import('./sargassum/SargassumPanel')).SargassumPanel,
    },
    {
      id: 'cyclones',
      place: 'legends',
      order: 30,
      switch: 'showTropicalCyclones',
      // Imported apart from the layer, so either can be loaded without the other.
      view: async () => (await import('./cyclones/CycloneLegend')).CycloneLegend,
    },
  ],
  session: [
    () => whenSwitchedOn('showSargassum', () => showSea(18, -70, 18)), // the Caribbean
    () => whenSwitchedOn('showOrcas', () => showSea(38, -8, 4)), // off Gibraltar and Portugal
  ],
};
