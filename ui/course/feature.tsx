import { MoveHorizontal, Route, Waves } from 'lucide-react';
import type { Feature } from '../core/feature';
import { course } from './texts';

/** What helps to follow the active route, also without a satellite fix. */
export const feature: Feature = {
  layers: [
    {
      id: 'corridor',
      order: 80,
      switch: {
        key: 'showXTDCorridor',
        category: 'routing',
        order: 3,
        icon: MoveHorizontal,
        colour: '#3b82f6',
        label: course.corridor,
        tooltip: course.corridorTooltip,
      },
      view: async () => (await import('./CrossTrackCorridorOverlay')).CrossTrackCorridorOverlay,
    },
    {
      id: 'laylines',
      order: 81,
      switch: {
        key: 'showLaylines',
        category: 'routing',
        order: 4,
        icon: Route,
        colour: '#22c55e',
        label: course.laylines,
        tooltip: course.laylinesTooltip,
        hint: course.laylinesHint,
      },
      view: async () => (await import('./LaylinesOverlay')).LaylinesOverlay,
    },
    {
      id: 'tideGates',
      order: 82,
      switch: {
        key: 'showTideGates',
        category: 'routing',
        order: 5,
        icon: Waves,
        colour: '#60a5fa',
        label: course.tideGates,
        tooltip: course.tideGatesTooltip,
      },
      view: async () => (await import('./TideGateOverlay')).TideGateOverlay,
    },
  ],
};
