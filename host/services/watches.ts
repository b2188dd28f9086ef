import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';

/**
 * Lets the page report that a watch is on, and tells the page that is loaded after a crash how long the watch was
 * interrupted.
 */
export const service = ({ watches: { areOn, page } }: Host) =>
  ({
    bridge: {
      watches: {
        areOn: bridgeMethod('watches:areOn', areOn),
        /** Reports whether a watch is on. */
        report: bridgeMethod('watches:report', page.report),
        /** The last interruption, if no page has read it yet; else null. */
        takeInterruption: bridgeMethod('watches:takeInterruption', page.takeInterruption),
        /** The sailor chose to keep the watches on instead of quitting. */
        keepOn: bridgeMethod('watches:keepOn', page.keepOn),
        /** Quitting was requested outside the window, for instance from the tray: the page asks the sailor to confirm. */
        onQuitAsked: bridgeEvent<null>('watches:quitAsked', (emit) => page.onQuitAsked(() => emit(null))),
      },
    },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
