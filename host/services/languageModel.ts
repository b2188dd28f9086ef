/*
 * Connects the manager of the local language model to the rest of the host. One manager is made
 * per call of the service function, and its status changes go both to the tray and, through the
 * bridge, to the page. The page can also ask for the status and the address, or order a restart or
 * a download.
 */
import type { LlmServerStatus } from '../../common/llmServer';
import { LlmManager } from '../llm/llmManager';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { updateTrayStatus } from '../tray';

const PORT = 8081;

/** Runs the local language model for the page's AI assistants. */
export const service = ({ environment, settings, outsideServices }: Host) => {
  const llm = new LlmManager({
    port: environment.portFor(PORT),
    userDataFolder: environment.userDataFolder,
    settings,
    sources: { server: outsideServices.llamaServer, model: outsideServices.llamaModel },
  });
  // Subscribed before the manager is handed over as lifecycle, so the tray also gets the first
  // change of state at the start.
  llm.onStatusChange(({ state }) => updateTrayStatus(state));
  return {
    order: 70,
    lifecycle: llm,
    panelEntry: {
      id: 'llm',
      label: ['Language model', 'Modèle de langage'],
      kind: 'host',
      ports: [PORT],
      description: [
        `Answers the assistants on this computer (port ${PORT})`,
        `Répond aux assistants sur cet ordinateur (port ${PORT})`,
      ],
      autoStart: true,
    },
    bridge: {
      llm: {
        getStatus: bridgeMethod('llm:status', () => llm.getStatus()),
        getEndpoint: bridgeMethod('llm:getEndpoint', () => llm.getLocalEndpoint()),
        restart: bridgeMethod('llm:restart', async () => {
          // Awaited first, so that the page gets the status after the restart, not the one before
          // it.
          await llm.restart();
          return llm.getStatus();
        }),
        /**
         * Downloads the model and its server program, if missing. Called only when the sailor has read the size and
         * agreed.
         */
        download: bridgeMethod('llm:download', () => llm.download()),
        onStatusChanged: bridgeEvent<LlmServerStatus>('llm:statusChanged', (emit) =>
          llm.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
