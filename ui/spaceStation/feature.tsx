/*
 * Registers the station's layer and its switch. Switching it on also sets a flag in `useStation`,
 * which `IssLayer` clears when it centres the chart on the next fresh position.
 */
import { Orbit } from 'lucide-react';
import type { Feature } from '../core/feature';
import { whenSwitchedOn } from '../core/session/overlays';
import { spaceStation } from './texts';
import { useStation } from './useStation';

/** Shows the International Space Station on the chart. */
export const feature: Feature = {
  layers: [
    {
      id: 'spaceStation',
      order: 35,
      switch: {
        key: 'showISS',
        category: 'other',
        icon: Orbit,
        colour: '#a78bfa',
        label: spaceStation.layer,
        tooltip: spaceStation.tooltip,
      },
      // Imported on demand: the layer's code isn't loaded until the view is requested.
      view: async () => (await import('./IssLayer')).IssLayer,
    },
  ],
  session: [() => whenSwitchedOn('showISS', () => useStation.setState({ centresNextPosition: true }))],
};
