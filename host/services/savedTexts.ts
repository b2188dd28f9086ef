import { join } from 'node:path';
import { type BridgeOf, type Host, type LocalService, question } from '../localService';
import { openSavedTexts } from '../savedTexts';

/** Second copy of what the page saves: the browser can lose the last seconds, or everything on a full disk. */
export const service = ({ environment }: Host) => {
  const saved = openSavedTexts(join(environment.userDataFolder, 'saved.jsonl'));
  const logs = openSavedTexts(join(environment.userDataFolder, 'logs.jsonl'));
  return {
    runs: {
      start() {},
      async stop() {
        await Promise.all([saved.close(), logs.close()]);
      },
    },
    bridge: {
      saved: {
        read: question('saved:read', saved.read),
        write: question('saved:write', saved.write),
      },
      savedLogs: {
        read: question('savedLogs:read', logs.read),
        write: question('savedLogs:write', logs.write),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
