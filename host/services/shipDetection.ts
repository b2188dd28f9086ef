import { join } from 'node:path';
import { DETECTION_SERVER_PORT, type ShipDetectionStatus } from '../../common/shipDetection';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
import { ShipDetectionManager } from './shipDetection/shipDetectionManager';

/** Looks for ships through the boat's camera. */
export const service = ({ environment }: Host) => {
  const detection = new ShipDetectionManager({
    port: environment.portFor(DETECTION_SERVER_PORT),
    folder: join(environment.userDataFolder, 'shipDetection'),
    pageOrigin: environment.pageOrigin,
  });
  const after = async (act: Promise<void>) => {
    await act;
    return detection.getStatus();
  };
  return {
    order: 110,
    runs: detection,
    listed: {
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
        getStatus: question('ship-detection:status', () => detection.getStatus()),
        start: question('ship-detection:start', () => after(detection.start())),
        stop: question('ship-detection:stop', () => after(detection.stop())),
        restart: question('ship-detection:restart', () => after(detection.restart())),
        /** Only the sailor asks for it, who has read how much has to be fetched. */
        install: question('ship-detection:install', () => after(detection.install())),
        getEndpoint: question('ship-detection:getEndpoint', () => detection.getEndpoint()),
        onStatusChanged: news<ShipDetectionStatus>('ship-detection:statusChanged', (tell) =>
          detection.onStatusChange(tell),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
