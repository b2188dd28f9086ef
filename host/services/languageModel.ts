import type { LlmServerStatus } from '../../common/llmServer';
import { LlmManager } from '../llm/llmManager';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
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
  llm.onStatusChange(({ state }) => updateTrayStatus(state));
  return {
    order: 70,
    runs: llm,
    listed: {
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
        getStatus: question('llm:status', () => llm.getStatus()),
        getEndpoint: question('llm:getEndpoint', () => llm.getLocalEndpoint()),
        restart: question('llm:restart', async () => {
          await llm.restart();
          return llm.getStatus();
        }),
        /** Downloads what is missing. Called only when the sailor has read its size and agreed. */
        download: question('llm:download', () => llm.download()),
        onStatusChanged: news<LlmServerStatus>('llm:statusChanged', (tell) => llm.onStatusChange(tell)),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
