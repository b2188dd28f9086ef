/*
 * Registers the camera lookout with the app: a chart layer, a sidebar tab with its panel, a camera
 * panel over the chart, and work that starts with the session. Ids and keys tie these together:
 * the detection panel's place contains the tab's id, and the camera panel's switch is the key
 * `showCameraPip`. Views are loaded by dynamic import when their functions are called. Switching
 * on the layer opens its tab, while switching on the camera panel closes the sidebar.
 */
import { Camera, ScanEye } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { BESIDE_BUTTONS } from '../core/session/chartPanels';
import { whenSwitchedOn } from '../core/session/overlays';
import { chooseTab, closeSidebar } from '../core/session/useSidebar';
import { cameraPipState } from './pip/cameraPipState';
import { useShipDetections } from './ships/useShipDetections';
import { cameraPip, lookout } from './texts';

/** Finds ships in the images of a camera, by day. */
export const feature: Feature = {
  layers: [
    {
      id: 'shipDetection',
      order: 34,
      switch: {
        key: 'showShipDetection',
        category: 'ship',
        order: 5,
        icon: ScanEye,
        colour: '#3b82f6',
        label: lookout.layer,
        tooltip: lookout.layerTooltip,
      },
      view: async () => (await import('./ships/ShipDetectionLayer')).ShipDetectionLayer,
    },
  ],
  switches: [
    // The camera's image in a small panel over the chart (picture in picture).
    {
      key: 'showCameraPip',
      category: 'ship',
      order: 6,
      icon: Camera,
      colour: '#3b82f6',
      label: cameraPip.layer,
      tooltip: cameraPip.layerTooltip,
    },
  ],
  tabs: [
    {
      id: 'shipDetection',
      order: 9,
      icon: ScanEye,
      label: lookout.tab,
      description: lookout.tabDesc,
      // The number of ships without AIS.
      useBadge: () =>
        useShipDetections(({ sight }) => sight?.ships.filter((ship) => ship.isDark).length ?? 0),
      // `blind` must be exactly null, so missing health gives no dot. A demonstration gives none
      // either, because its picture isn't the sea around the boat.
      useDot: () =>
        useShipDetections(
          ({ running, health }) => running && health?.blind === null && !health.isDemonstration,
        ),
    },
  ],
  panels: [
    {
      id: 'shipDetection',
      place: 'tab:shipDetection',
      order: 1,
      view: async () => (await import('./ships/ShipDetectionPanel')).ShipDetectionPanel,
    },
    {
      id: 'cameraPip',
      place: 'chart',
      order: 7,
      icon: Camera,
      label: cameraPip.head,
      switch: 'showCameraPip',
      startsOut: {
        read: () => cameraPipState.read().at ?? BESIDE_BUTTONS,
        // The same record holds the panel's size and source, so it is read again and only `at` is
        // replaced.
        write: (at) => cameraPipState.write({ ...cameraPipState.read(), at }),
      },
      view: async () => (await import('./pip/CameraPip')).CameraPip,
    },
  ],
  session: [
    beginLater(async () => (await import('./ships/lookOut')).openLookout),
    () => whenSwitchedOn('showShipDetection', () => chooseTab('shipDetection')),
    () => whenSwitchedOn('showCameraPip', closeSidebar),
  ],
};
