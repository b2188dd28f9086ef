/*
 * Describes to the rest of the app what it can show about coasts, ocean climate and time zones:
 * map layers with their switches, sidebar tabs, a panel and a session hook. Nearly all of it is
 * plain data, tied together by strings, so an id or key must be changed everywhere at once. Each
 * view is a function with a dynamic import, so a component's code is only requested when that
 * function is called.
 */
import { Clock, Map as MapIcon, Squircle, Tornado, Waves, Wind } from 'lucide-react';
import type { Feature } from '../core/feature';
import { weatherNames } from '../core/i18n/weatherNames';
import { setOverlay, whenSwitchedOn } from '../core/session/overlays';
import { useZoneChoice } from './climate/zoneChoice';
import { layers, tabs } from './texts';

/** The built-in coast, the climate of the oceans and the time zones. */
export const feature: Feature = {
  layers: [
    { id: 'coast', order: 0, view: async () => (await import('./land/CoastLayer')).CoastLayer },
    {
      id: 'oceanZones',
      order: 12,
      switch: {
        key: 'showOceanZones',
        category: 'weather',
        order: 2,
        icon: Squircle,
        colour: '#60a5fa',
        label: layers.oceanZones,
        tooltip: layers.oceanZonesTooltip,
      },
      // `import()` resolves to the module's namespace, from which the named export has to be
      // picked.
      view: async () => (await import('./climate/OceanZonePolygons')).OceanZonePolygons,
    },
    {
      id: 'currents',
      order: 13,
      switch: {
        key: 'showCurrents',
        category: 'currents',
        order: 2,
        icon: Waves,
        colour: '#f97316',
        label: weatherNames.currents,
        tooltip: layers.currentsTooltip,
      },
      view: async () => (await import('./climate/OceanCurrentsLayer')).OceanCurrentsLayer,
    },
    {
      id: 'windRoses',
      order: 13.5, // above the zones' areas, which would take the clicks
      switch: {
        key: 'showWindRoses',
        category: 'weather',
        order: 1,
        icon: Wind,
        colour: '#f59e0b',
        label: layers.windRoses,
        tooltip: layers.windRosesTooltip,
      },
      // This view also serves the switch `showGaleZones`, which has nothing to colour without the
      // roses; hence the session hook below turns `showWindRoses` on with it.
      view: async () => (await import('./climate/WindRoseLayer')).WindRoseLayer,
    },
    {
      id: 'timeZones',
      order: 19,
      switch: {
        key: 'showTimeZones',
        category: 'other',
        order: 2,
        icon: Clock,
        colour: '#22d3ee',
        label: layers.timeZones,
        tooltip: layers.timeZonesTooltip,
      },
      view: async () => (await import('./time/TimeZonesLayer')).TimeZonesLayer,
    },
  ],
  switches: [
    // Has no layer of its own: the colour of the wind roses' rings shows the gales.
    {
      key: 'showGaleZones',
      category: 'weather',
      order: 3,
      icon: Tornado,
      colour: '#dc2626',
      label: layers.galeZones,
      tooltip: layers.galeZonesTooltip,
    },
  ],
  tabs: [
    { id: 'zone', order: 1, icon: MapIcon, label: tabs.chart, description: tabs.chartDesc },
    { id: 'zone/climate', order: 1, label: tabs.climate },
    {
      id: 'zone/intelligence',
      order: 2,
      label: tabs.intelligence,
      // The selector returns a boolean, so going from one selected zone to another causes no new
      // render here; only selecting the first or closing it does.
      useShown: () => useZoneChoice((s) => s.id !== null),
    },
  ],
  panels: [
    {
      id: 'zoneClimate',
      place: 'tab:zone/climate',
      order: 1,
      // `place` repeats the id of the tab `zone/climate` above.
      view: async () => (await import('./climate/ZoneClimatePanel')).ZoneClimatePanel,
    },
  ],
  session: [() => whenSwitchedOn('showGaleZones', () => setOverlay('showWindRoses', true))],
};
