import { freeBytes } from '../diskRoom.mjs';
import { type BridgeOf, type Host, type LocalService, question } from '../localService';

/** Tells the page what the disk can still take: the browser's own estimate doesn't look at it. */
export const service = ({ environment, window }: Host) =>
  ({
    bridge: {
      freeDiskBytes: question('disk:free', () => freeBytes(environment.userDataFolder)),
      /** On a read-only disk the page has a profile of its own, without the databases of the usual one. */
      hasPassingProfile: question('disk:hasPassingProfile', () => window()?.isPassing === true),
    },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
