import { freeBytes } from '../diskRoom.mjs';
import { type BridgeOf, type Host, type LocalService, question } from '../localService';

/** Tells the page how much the disk can still take: the browser's own estimate doesn't look at it. */
export const service = ({ environment }: Host) =>
  ({
    bridge: { freeDiskBytes: question('disk:free', () => freeBytes(environment.userDataFolder)) },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
