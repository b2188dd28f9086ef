/*
 * Registers what the program has for AIS traffic: chart layers, settings fields and the tasks of a
 * session. The AIS store links them: the session tasks deal with receiving ships and with the two
 * watches, while layers and watches read what the store holds. The layers for ships and for
 * collisions have a switch of their own; the notice and the beacons have none and appear when
 * their useShown hook says so. The beacon watch is a session task apart from the beacon layer, so
 * its alarm doesn't depend on what the chart shows.
 */
import { Crosshair, Ship } from 'lucide-react';
import type { Feature, SettingsField } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { desktopBridge } from '../core/net/desktopBridge';
import { OWN_MMSI_KEY } from '../onboard/ship/vesselInfo';
import { onVesselMessage } from '../onboard/signalk/vesselMessages';
import { updateShipsFromSignalK } from './ais/signalKShips';
import { publishAisVessels, useAisVessels } from './ais/useAisVessels';
import { useUnwatched } from './collision/unwatched';
import { ais, collision, distress, settings } from './texts';

/** Only offered in the desktop program, whose host relays the stream: the service refuses connections from browsers. */
const streamKey: SettingsField = {
  key: 'brivanta-aisstream-api-key',
  tab: 'boat',
  section: settings.section,
  order: 3,
  label: settings.streamKey,
  placeholder: settings.streamKeyPlaceholder,
  help: settings.streamKeyHelp,
};
/**
 * Offered in browsers too, unlike the stream key. Its order of 3.1 puts it between the stream key
 * at 3 and the boat's own MMSI at 3.2.
 */
const endpoint: SettingsField = {
  key: 'brivanta-ais-endpoint',
  tab: 'boat',
  section: settings.section,
  order: 3.1,
  type: 'url',
  label: settings.endpoint,
  placeholder: settings.endpointPlaceholder,
  help: settings.endpointHelp,
};
/**
 * The storage key is imported from vesselInfo instead of being written out, so that the field and
 * the other users of that constant can't drift apart. The placeholder is a bare number and
 * therefore the same in both languages.
 */
const ownMmsi: SettingsField = {
  key: OWN_MMSI_KEY,
  tab: 'boat',
  section: settings.section,
  order: 3.2,
  label: settings.ownMmsi,
  placeholder: ['227000000', '227000000'],
  help: settings.ownMmsiHelp,
};

/** Other ships by AIS, the collision watch and the alarm for distress beacons. */
export const feature: Feature = {
  layers: [
    {
      id: 'ais',
      order: 33,
      switch: {
        key: 'showAIS',
        category: 'ship',
        order: 2,
        icon: Ship,
        colour: '#60a5fa',
        label: ais.layer,
        tooltip: ais.layerTooltip,
      },
      // The import runs only when view is called, so the layer's code isn't loaded along with this
      // registration. The other layers do likewise.
      view: async () => (await import('./ais/AisLayer')).AisLayer,
    },
    {
      id: 'collisions',
      order: 79,
      switch: {
        key: 'showCPATCPA',
        category: 'ship',
        order: 3,
        icon: Crosshair,
        colour: '#ef4444',
        label: collision.layer,
        tooltip: collision.layerTooltip,
        hint: collision.layerHint,
      },
      view: async () => (await import('./collision/AisCpaOverlay')).AisCpaOverlay,
    },
    {
      id: 'noCollisionWatch', // a notice that ships are near and the watch is off
      order: 79.5,
      useShown: useUnwatched,
      // Can only appear while showCPATCPA, the switch of the collision layer, is off, because
      // useUnwatched reads that switch.
      view: async () => (await import('./collision/NoCollisionWatchNote')).NoCollisionWatchNote,
    },
    {
      id: 'distressBeacons',
      order: 80,
      name: distress.layer,
      // Looks neither at range nor at tests: a beacon that is too distant for the alarm, or is
      // only being tested, still brings up the layer.
      useShown: () => useAisVessels((s) => s.beacons.length > 0),
      view: async () => (await import('./distress/BeaconLayer')).BeaconLayer,
    },
  ],
  settings: desktopBridge() ? [streamKey, endpoint, ownMmsi] : [endpoint, ownMmsi],
  session: [
    publishAisVessels,
    () => onVesselMessage(updateShipsFromSignalK),
    beginLater(async () => (await import('./ais/aisFeeds')).openAisFeeds),
    beginLater(async () => (await import('./collision/collisionWatch')).openCollisionWatch),
    beginLater(async () => (await import('./distress/beacons')).openBeaconWatch),
  ],
};
