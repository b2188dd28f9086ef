import { freeBytes } from '../diskRoom.mjs';
import { type BridgeOf, type Host, type LocalService, question } from '../localService';

/** Tells the page the free disk space, which the browser's own storage estimate ignores. */
export const service = ({ environment, window }: Host) =>
  ({
    bridge: {
      freeDiskBytes: question('disk:free', () => freeBytes(environment.userDataFolder)),
      /** True on a read-only disk: the page then runs without the databases of its usual browser profile. */
      hasTemporaryProfile: question('disk:hasTemporaryProfile', () => window()?.hasTemporaryProfile === true),
    },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
