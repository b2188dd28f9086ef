/*
 * Registers the sea layers, their legends and panels, a view for the card and a settings field as
 * one plain object. Each view function imports its component only when called, so this list pulls
 * in no overlay code by itself. A switch key links the parts: a layer defines it, a legend names
 * it again, and useHasStreams reads several of them to decide on the time label. An id is unique
 * within its list only, as a layer and its panel can share one.
 */
import { Anchor, Navigation2, RadioTower, Ruler, Satellite, Sprout, TrendingUp, Waves } from 'lucide-react';
import type { Feature, SettingsField } from '../core/feature';
import { whenSwitchedOn } from '../core/session/overlays';
import { useHasStreams } from './currents/useHasStreams';
import { keepStraitInView, useStraitInView } from './gibraltar/useStraitInView';
import { fromSpaceLayers, gibraltar, layers, settings } from './texts';

/**
 * Describes the input field only; the key that the user enters isn't held here.
 */
const ukhoKey: SettingsField = {
  key: 'brivanta-ukho-api-key',
  tab: 'apis',
  section: settings.tidal,
  order: 4,
  label: settings.ukhoApiKey,
  placeholder: settings.ukhoApiKeyPlaceholder,
  help: settings.ukhoApiKeyHelp,
};

/** Tides, tidal streams, ocean currents, and satellite images of the sea. */
export const feature: Feature = {
  layers: [
    {
      id: 'seaSurfaceHeight',
      order: 15.6, // images, below all marks
      switch: {
        key: 'showSSH',
        category: 'fishing',
        order: 2,
        icon: Satellite,
        colour: '#f59e0b',
        label: fromSpaceLayers.ssh,
        tooltip: fromSpaceLayers.sshTooltip,
        hint: fromSpaceLayers.hint,
      },
      // The import gives the whole module, so the component is picked from it by its exported
      // name. The other view functions do the same.
      view: async () => (await import('./fromSpace/SeaSurfaceHeightOverlay')).SeaSurfaceHeightOverlay,
    },
    {
      id: 'chlorophyll',
      order: 15.7,
      switch: {
        key: 'showChlorophyll',
        category: 'fishing',
        order: 3,
        icon: Sprout,
        colour: '#22c55e',
        label: fromSpaceLayers.chlorophyll,
        tooltip: fromSpaceLayers.chlorophyllTooltip,
        hint: fromSpaceLayers.hint,
      },
      view: async () => (await import('./fromSpace/ChlorophyllOverlay')).ChlorophyllOverlay,
    },
    {
      id: 'tidalStreamAtlas',
      order: 24,
      switch: {
        key: 'showC2D', // "C2D" is this atlas of tidal streams
        category: 'currents',
        order: 6,
        icon: Navigation2,
        colour: '#60a5fa',
        label: layers.c2d,
        tooltip: layers.c2dTooltip,
        hint: layers.c2dZoomHint,
        hintBelowZoom: 10,
      },
      // The key of this switch is also read by useHasStreams and named by the legend further down,
      // so a rename has to reach both.
      view: async () => (await import('./streams/TidalStreamAtlasLayer')).TidalStreamAtlasLayer,
    },
    {
      id: 'gibraltar',
      order: 30,
      switch: {
        key: 'showGibraltarStrait',
        category: 'currents',
        order: 9,
        icon: Anchor,
        colour: '#fb923c',
        label: gibraltar.layer,
        tooltip: gibraltar.layerTooltip,
        hint: gibraltar.layerHint,
      },
      // The session entry at the end ties keepStraitInView to this layer's switch by the same key.
      view: async () => (await import('./gibraltar/GibraltarStraitOverlay')).GibraltarStraitOverlay,
    },
    {
      id: 'tideHeight',
      order: 15.5, // colours, below all marks
      switch: {
        key: 'showTideHeight',
        category: 'currents',
        order: 7,
        icon: Waves,
        colour: '#38bdf8',
        label: layers.tideHeight,
        tooltip: layers.tideHeightTooltip,
        hint: layers.tideHeightHint,
      },
      // This layer has the lowest order here, 15.5 against 15.6 and 15.7 for the satellite images,
      // although it stands after them in the list.
      view: async () => (await import('./tides/TideHeightOverlay')).TideHeightOverlay,
    },
    {
      id: 'tidalCurrents',
      order: 37,
      switch: {
        key: 'showTidalCurrents',
        category: 'currents',
        order: 3,
        icon: RadioTower,
        colour: '#4ade80',
        label: layers.tidalCurrents,
        tooltip: layers.tidalCurrentsTooltip,
        hint: layers.tidalSourceHint,
      },
      // useHasStreams reads this switch, so turning the layer on also brings up the time label at
      // the chart's foot.
      view: async () => (await import('./streams/TidalStationCurrentsLayer')).TidalStationCurrentsLayer,
    },
    {
      id: 'shomCurrents',
      order: 38,
      switch: {
        key: 'showShomCurrents',
        category: 'currents',
        order: 4,
        icon: Waves,
        colour: '#22d3ee',
        label: layers.shomCurrents,
        tooltip: layers.shomCurrentsTooltip,
      },
      // Even when switched on, this component can draw no tiles: for a view outside SHOM's waters
      // or a time more than five days ahead, it reports the reason instead.
      view: async () => (await import('./currents/CurrentTiles')).ShomSurfaceCurrentsLayer,
    },
    {
      id: 'cmemsCurrents',
      order: 39,
      switch: {
        key: 'showCmemsCurrents',
        category: 'currents',
        order: 5,
        icon: Waves,
        colour: '#818cf8',
        label: layers.cmemsCurrents,
        tooltip: layers.cmemsCurrentsTooltip,
      },
      // Comes from the same module as the SHOM layer, which is loaded once for both.
      view: async () => (await import('./currents/CurrentTiles')).CmemsCurrentsLayer,
    },
    {
      id: 'currentForecast',
      order: 75,
      switch: {
        key: 'showOceanCurrentForecast',
        category: 'currents',
        order: 1,
        icon: TrendingUp,
        colour: '#60a5fa',
        label: layers.currentForecast,
        tooltip: layers.currentForecastTooltip,
      },
      // Shares its request for the forecast with the sea level layer, through useSeaMarks.
      view: async () => (await import('./currents/OceanCurrentForecastOverlay')).OceanCurrentForecastOverlay,
    },
    {
      id: 'seaLevel',
      order: 76,
      switch: {
        key: 'showSeaLevel',
        category: 'currents',
        order: 8.5,
        icon: Ruler,
        colour: '#94a3b8',
        label: layers.seaLevel,
        tooltip: layers.seaLevelTooltip,
      },
      // Can be on together with the current arrows: its places are moved by half a grid cell, so
      // that the numbers of the two don't cover each other.
      view: async () => (await import('./currents/SeaLevelOverlay')).SeaLevelOverlay,
    },
  ],
  panels: [
    {
      id: 'currentSources',
      place: 'forecast-currents',
      order: 1,
      // Names neither a switch nor a useShown hook, so it isn't tied to any layer here.
      view: async () => (await import('./currents/CurrentSourcesPanel')).CurrentSourcesPanel,
    },
    {
      id: 'seaSurfaceHeight',
      place: 'legends',
      order: 21,
      switch: 'showSSH',
      // The switch has to match the key of the layer that the legend explains, here showSSH.
      view: async () => (await import('./fromSpace/FromSpaceLegend')).SeaSurfaceHeightLegend,
    },
    {
      id: 'chlorophyll',
      place: 'legends',
      order: 22,
      switch: 'showChlorophyll',
      view: async () => (await import('./fromSpace/FromSpaceLegend')).ChlorophyllLegend,
    },
    {
      id: 'shomCurrents',
      place: 'legends',
      order: 23,
      switch: 'showShomCurrents',
      // This legend and the next wrap one shared component and differ in title, scale image and
      // time step.
      view: async () => (await import('./currents/CurrentPicturesLegend')).ShomCurrentsLegend,
    },
    {
      id: 'cmemsCurrents',
      place: 'legends',
      order: 24,
      switch: 'showCmemsCurrents',
      view: async () => (await import('./currents/CurrentPicturesLegend')).CmemsCurrentsLegend,
    },
    {
      id: 'streamHour',
      place: 'chart-foot',
      order: 0,
      useShown: useHasStreams,
      // The hook itself is passed, not its result. An atlas set to a fixed hour from high water
      // isn't enough to show the label, because its streams don't follow the time shown.
      view: async () => (await import('./currents/StreamHour')).StreamHour,
    },
    {
      id: 'tidalStreamAtlas',
      place: 'legends',
      order: 10,
      switch: 'showC2D',
      // Depends on the atlas switch alone, so unlike the time label it also goes with an atlas at
      // a fixed hour.
      view: async () => (await import('./streams/C2dCurrentsLegend')).C2dCurrentsLegend,
    },
    {
      id: 'gibraltar',
      place: 'chart',
      order: 15,
      icon: Anchor,
      label: gibraltar.layer,
      width: 420,
      // Calls a hook, so it has to be called as one, on each render. The selector limits the
      // subscription to isInView. The panel therefore follows the strait being in view and not the
      // layer's switch.
      useShown: () => useStraitInView((s) => s.isInView),
      view: async () => (await import('./gibraltar/GibraltarPanel')).GibraltarPanel,
    },
    {
      id: 'tideHeight',
      place: 'legends',
      order: 20,
      switch: 'showTideHeight',
      view: async () => (await import('./tides/TideHeightPanel')).TideHeightPanel,
    },
  ],
  cardViews: [
    {
      id: 'tide',
      order: 2,
      isOnTop: true,
      // No layer switch is named here, so the tide in the card doesn't depend on the tide height
      // layer.
      view: async () => (await import('./tides/TideInCard')).TideInCard,
    },
  ],
  settings: [ukhoKey],
  session: [() => whenSwitchedOn('showGibraltarStrait', keepStraitInView)],
};
