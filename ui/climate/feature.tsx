/*
 * Registers three climate topics with the app, each as a chart layer and a panel. A layer declares
 * its switch in full, while the matching panel only repeats the key, such as `showMHW`, so that
 * one setting governs both. Layer and panel of a topic also share their id, in separate lists. The
 * descriptor itself holds no drawing code: each `view` imports its component when it is called.
 */
import { CalendarRange, ChartNoAxesColumn, ThermometerSun } from 'lucide-react';
import type { Feature } from '../core/feature';
import { heatwaveLayer, indicesLayer, seasonalLayer } from './texts';

/** Seasonal forecast, marine heatwaves and climate indices. */
export const feature: Feature = {
  layers: [
    {
      id: 'seasonal',
      order: 15.3, // colours, below all marks
      switch: {
        key: 'showSeasonal',
        category: 'weather',
        order: 20,
        icon: CalendarRange,
        colour: '#60a5fa',
        label: seasonalLayer.layer,
        tooltip: seasonalLayer.tooltip,
        hint: seasonalLayer.hint,
      },
      // The import is dynamic so that the overlay's module isn't loaded along with this
      // descriptor. The component is a named export, so it has to be picked from the module.
      view: async () => (await import('./seasonal/SeasonalForecastOverlay')).SeasonalForecastOverlay,
    },
    {
      id: 'heatwaves',
      order: 15.4, // colours, below all marks
      switch: {
        key: 'showMHW',
        category: 'fishing',
        order: 4,
        icon: ThermometerSun,
        colour: '#fb923c',
        label: heatwaveLayer.layer,
        tooltip: heatwaveLayer.tooltip,
        hint: heatwaveLayer.hint,
      },
      view: async () => (await import('./heatwaves/MarineHeatwaveOverlay')).MarineHeatwaveOverlay,
    },
    {
      id: 'climateIndices', // draws the region of the index that is chosen in the legend
      order: 73,
      switch: {
        key: 'showClimateIndices',
        category: 'weather',
        order: 21,
        icon: ChartNoAxesColumn,
        colour: '#fbbf24',
        label: indicesLayer.layer,
        tooltip: indicesLayer.tooltip,
      },
      view: async () => (await import('./indices/ClimateZoneOverlay')).ClimateZoneOverlay,
    },
  ],
  panels: [
    {
      id: 'seasonal',
      place: 'chart',
      order: 30,
      icon: CalendarRange,
      label: seasonalLayer.layer,
      width: 380,
      switch: 'showSeasonal',
      // The switch key must stay equal to that of the layer above; renaming it in one place would
      // separate the panel from its layer.
      view: async () => (await import('./seasonal/SeasonalForecastPanel')).SeasonalForecastPanel,
    },
    {
      id: 'heatwaves',
      place: 'legends',
      order: 25,
      switch: 'showMHW',
      // Legend and overlay pass nothing to each other. Both read the snapshot through the same
      // hook, which shares one read per edition of the file.
      view: async () => (await import('./heatwaves/HeatwaveLegend')).HeatwaveLegend,
    },
    {
      id: 'climateIndices',
      place: 'legends',
      order: 90, // last: it lists the indices, and explains no colours on the chart
      switch: 'showClimateIndices',
      view: async () => (await import('./indices/ClimateIndicesLegend')).ClimateIndicesLegend,
    },
  ],
};
