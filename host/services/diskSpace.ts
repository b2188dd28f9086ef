import { freeBytes } from '../diskRoom.mjs';
import { type BridgeOf, bridgeMethod, type Host, type LocalService } from '../localService';

/** Tells the page the free disk space, which the browser's own storage estimate ignores. */
export const service = ({ environment, window }: Host) =>
  ({
    bridge: {
      freeDiskBytes: bridgeMethod('disk:free', () => freeBytes(environment.userDataFolder)),
      /** True on a read-only disk: the page then runs without the databases of its usual browser profile. */
      hasTemporaryProfile: bridgeMethod(
        'disk:hasTemporaryProfile',
        () => window()?.hasTemporaryProfile === true,
      ),
    },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
