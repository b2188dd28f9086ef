/*
 * Registers the course layers, a tab, two panels and a session task as plain data. Each `view`
 * imports its module when called, so the code of an overlay or panel isn't loaded along with this
 * list. Entries refer to each other by strings, namely switch keys and tab ids, which have to be
 * changed together.
 */
import { Compass, Landmark, MoveHorizontal, Navigation, Route, Waves } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { useCoastalApproach } from './approach/useCoastalApproach';
import { approachLayer, course, estimateLayer, reckoning } from './texts';

/** Layers and tools to follow the active route and to find the way without a satellite fix. */
export const feature: Feature = {
  layers: [
    {
      id: 'coastalApproach',
      order: 47,
      switch: {
        key: 'showCoastalApproach',
        category: 'routing',
        order: 9,
        icon: Landmark,
        colour: '#fbbf24',
        label: approachLayer.layer,
        tooltip: approachLayer.layerTooltip,
        hint: approachLayer.layerHint,
      },
      // The import yields the whole module, so the named export is picked out to return the
      // component itself. The other views do the same, and renaming an exported component means
      // changing its line here.
      view: async () => (await import('./approach/CoastalApproachOverlay')).CoastalApproachOverlay,
    },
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
    // Where the boat is now, by compass and log: for when GPS has failed.
    {
      id: 'deadReckoning',
      order: 83,
      switch: {
        key: 'showDeadReckoning',
        category: 'ship',
        order: 4,
        icon: Compass,
        colour: '#a78bfa',
        label: reckoning.layer,
        tooltip: reckoning.layerTooltip,
        hint: reckoning.layerHint,
      },
      // The overlay and the session task at the end import different modules. `openReckoning` is
      // registered independently of this switch, so the two have to be considered separately when
      // one is changed.
      view: async () => (await import('./reckoning/DeadReckoningOverlay')).DeadReckoningOverlay,
    },
    // A preview: where the boat will be if she holds a chosen course.
    {
      id: 'estimate',
      order: 85,
      switch: {
        key: 'showGribEstimate',
        category: 'routing',
        order: 7,
        icon: Navigation,
        colour: '#22d3ee',
        label: estimateLayer.title,
        tooltip: estimateLayer.layerTooltip,
        hint: estimateLayer.layerHint,
      },
      // Mounting this component resets the estimate's choices, and so does unmounting it. A second
      // mounted instance would therefore clear the start point set in the first.
      view: async () => (await import('./estimate/EstimateLayer')).EstimateLayer,
    },
  ],
  tabs: [
    {
      id: 'safety/approach',
      order: 3,
      label: approachLayer.tab,
      // A hook, so it has to be called during render. It reads the store directly, which is why
      // `useCoastalApproach` is imported at the top and not on demand like the views. The selector
      // returns a boolean, so moving from one target to another causes no new render through it.
      useDot: () => useCoastalApproach((s) => s.target !== null),
    },
  ],
  panels: [
    {
      id: 'coastalApproach',
      place: 'tab:safety/approach',
      order: 1,
      // `place` repeats the id of the tab above after "tab:", so the two must stay equal. Unlike
      // the estimate's panel, this one names no switch.
      view: async () => (await import('./approach/CoastalApproachPanel')).CoastalApproachPanel,
    },
    {
      id: 'estimate',
      place: 'chart',
      order: 30,
      icon: Navigation,
      label: estimateLayer.title,
      width: 280,
      switch: 'showGribEstimate',
      // `switch` names the same key as the layer "estimate", which ties both to one setting.
      // Although layer and panel are imported separately, a module is evaluated once, so they
      // share a single `useEstimateChoices` store: a click on the chart reaches the panel through
      // it.
      view: async () => (await import('./estimate/DeadReckoningEstimatePanel')).DeadReckoningEstimatePanel,
    },
  ],
  session: [beginLater(async () => (await import('./reckoning/openReckoning')).openReckoning)],
};
