import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';

/** Lets the page say that it keeps watch, and tells it after its death that nobody did meanwhile. */
export const service = ({ watches: { areOn, page } }: Host) =>
  ({
    bridge: {
      watches: {
        areOn: question('watches:areOn', areOn),
        tell: question('watches:tell', page.tell),
        /** What has happened since the last page that kept watch; null when nothing has. */
        takeInterruption: question('watches:takeInterruption', page.takeInterruption),
        /** The sailor doesn't want them to end. */
        goOn: question('watches:goOn', page.goOn),
        /** Somebody ends the program from outside the window. */
        onAsked: news<null>('watches:asked', (tell) => page.onAsked(() => tell(null))),
      },
    },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
