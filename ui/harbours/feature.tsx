/*
 * Describes to the program everything it shows of harbours, the pilot guide, community points and
 * the sailor's own places, as one object. Views, finders and the session's step are functions that
 * import their module when called, so this module doesn't load that code itself. Two of the
 * finders are handed over as they are, while loadTowns is called during loading, because its table
 * must be read before it can answer. The menu entry and both panels over the chart work through
 * the store useNewPoi: beginPoi is what the menu calls, and the panels watch the store's fields.
 */
import { Anchor, MapPinned, Ship, UsersRound } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { COMMUNITY_TAB, HARBOURS_TAB } from './browse/openPlaces';
import { useHasCommunityPoints } from './community/useHasCommunityPoints';
import { beginPoi, useNewPoi } from './own/useNewPoi';
import { settings } from './settings';
import { layers, ownPlaces } from './texts';

/** Harbours, anchorages, and the sailor's own places. */
export const feature: Feature = {
  layers: [
    {
      id: 'harbours',
      order: 16.5, // above the pilot guide's marks, which are larger and stay visible around those of the harbours
      switch: {
        key: 'showHarbours',
        category: 'navigation',
        order: 2,
        icon: Ship,
        colour: '#fb923c',
        label: layers.harbours,
        tooltip: layers.harboursTooltip,
        hint: layers.harboursHint,
        hintBelowZoom: 11,
      },
      // Resolves to the component itself, not to its module. Repeated calls give the same
      // component, because the runtime keeps an imported module.
      view: async () => (await import('./osm/HarboursLayer')).HarboursLayer,
    },
    {
      id: 'pilotGuide',
      order: 16,
      switch: {
        key: 'showSeaSeek',
        category: 'navigation',
        order: 3,
        icon: Anchor,
        colour: '#4ade80',
        label: layers.pilotGuide,
        tooltip: layers.pilotGuideTooltip,
        hint: layers.pilotGuideHint,
        hintBelowZoom: 7,
      },
      view: async () => (await import('./pilot/SeaSeekLayer')).SeaSeekLayer,
    },
    {
      id: 'communityPoints',
      order: 17,
      switch: {
        key: 'showActiveCaptain',
        category: 'navigation',
        order: 4,
        useOffered: useHasCommunityPoints,
        icon: UsersRound,
        colour: '#60a5fa',
        label: layers.community,
        tooltip: layers.communityTooltip,
        hint: layers.communityHint,
        hintBelowZoom: 8,
      },
      view: async () => (await import('./community/ActiveCaptainLayer')).ActiveCaptainLayer,
    },
  ],
  tabs: [
    { id: HARBOURS_TAB, order: 2, label: layers.pilotGuide },
    { id: COMMUNITY_TAB, order: 3, label: layers.community, useShown: useHasCommunityPoints },
  ],
  panels: [
    {
      id: 'harbourBrowser',
      place: `tab:${HARBOURS_TAB}`,
      order: 1,
      // The panel finds its tab by the id within `place`, so both must use the same constant.
      view: async () => (await import('./browse/HarbourBrowser')).HarbourBrowser,
    },
    {
      id: 'communityBrowser',
      place: `tab:${COMMUNITY_TAB}`,
      order: 1,
      view: async () => (await import('./browse/CommunityBrowser')).CommunityBrowser,
    },
    {
      id: 'newPoi',
      place: 'over-chart',
      order: 21,
      // The selector gives a boolean, so whatever uses this hook renders again when the position
      // appears or goes, not each time it moves.
      useShown: () => useNewPoi((s) => s.position !== null),
      view: async () => (await import('./own/CustomPoiForm')).NewPoi,
    },
    {
      id: 'poiNotes',
      place: 'over-chart',
      order: 21.1,
      // Watches another field than the panel for new places, so each form opens and closes on its
      // own.
      useShown: () => useNewPoi((s) => s.poiToEdit !== null),
      // The same module as for the form above, so whichever form opens second finds it already
      // loaded.
      view: async () => (await import('./own/CustomPoiForm')).PoiNotesForm,
    },
  ],
  menu: [{ order: 4, label: ownPlaces.add, icon: MapPinned, choose: beginPoi }],
  settings,
  cardViews: [
    {
      id: 'bar',
      order: 0,
      isOnTop: true,
      view: async () => (await import('./card/BarInCard')).BarInCard,
    },
    {
      id: 'fromAbove',
      order: 50,
      view: async () => (await import('./card/SatelliteSection')).SatelliteSection,
    },
  ],
  finders: [
    async () => (await import('./findPlaces')).findPlaces,
    async () => (await import('./findTowns')).loadTowns(),
    async () => (await import('./findCapesAndIslands')).findCapesAndIslands,
  ],
  session: [beginLater(async () => (await import('./own/useUserPOIs')).followOwnPlaces)],
};
