import { join } from 'node:path';
import { type BridgeOf, bridgeMethod, type Host, type LocalService } from '../localService';
import { openSavedTexts } from '../savedTexts';

/** Second copy of what the page saves: the browser can lose the last seconds, or everything on a full disk. */
export const service = ({ environment }: Host) => {
  const saved = openSavedTexts(join(environment.userDataFolder, 'saved.jsonl'));
  const logs = openSavedTexts(join(environment.userDataFolder, 'logs.jsonl'));
  return {
    lifecycle: {
      start() {},
      async stop() {
        await Promise.all([saved.close(), logs.close()]);
      },
    },
    bridge: {
      saved: {
        read: bridgeMethod('saved:read', saved.read),
        write: bridgeMethod('saved:write', saved.write),
      },
      savedLogs: {
        read: bridgeMethod('savedLogs:read', logs.read),
        write: bridgeMethod('savedLogs:write', logs.write),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
