/*
 * Makes ship detection available to the host and the page through a single `ShipDetectionManager`.
 * The same instance serves as the service's lifecycle and answers the bridge calls, so both act on
 * one state. Calls that change something resolve with the status that follows, and the page can
 * also subscribe to changes.
 */
import { join } from 'node:path';
import { DETECTION_SERVER_PORT, type ShipDetectionStatus } from '../../common/shipDetection';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { ShipDetectionManager } from './shipDetection/shipDetectionManager';

/** Detects ships in the images of the boat's camera. */
export const service = ({ environment }: Host) => {
  const detection = new ShipDetectionManager({
    port: environment.portFor(DETECTION_SERVER_PORT),
    folder: join(environment.userDataFolder, 'shipDetection'),
    pageOrigin: environment.pageOrigin,
  });
  // The action has already begun when its promise is passed in. The status is read only after it
  // settles, so the page gets the new state and not the one before. If the action fails, the
  // bridge call rejects and no status is read.
  const statusAfter = async (action: Promise<void>) => {
    await action;
    return detection.getStatus();
  };
  return {
    order: 110,
    lifecycle: detection,
    panelEntry: {
      id: 'ship-detection',
      label: ['Ship detection', 'Détection de navires'],
      kind: 'host',
      ports: [DETECTION_SERVER_PORT],
      description: [
        'Camera-based vessel detection — manual start only (heavy)',
        'Détection de navires par caméra — démarrage manuel uniquement (lourd)',
      ],
      autoStart: false,
    },
    bridge: {
      shipDetection: {
        getStatus: bridgeMethod('ship-detection:status', () => detection.getStatus()),
        start: bridgeMethod('ship-detection:start', () => statusAfter(detection.start())),
        stop: bridgeMethod('ship-detection:stop', () => statusAfter(detection.stop())),
        restart: bridgeMethod('ship-detection:restart', () => statusAfter(detection.restart())),
        /** Downloads the detector. Called only when the sailor has read its size and agreed. */
        install: bridgeMethod('ship-detection:install', () => statusAfter(detection.install())),
        getEndpoint: bridgeMethod('ship-detection:getEndpoint', () => detection.getEndpoint()),
        onStatusChanged: bridgeEvent<ShipDetectionStatus>('ship-detection:statusChanged', (emit) =>
          detection.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

/**
 * The bridge's type is derived from what `service` returns, so a method added there appears here
 * too. This relies on `satisfies`, which checks the object but keeps its exact type, where a
 * return type of `LocalService` would not.
 */
declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
