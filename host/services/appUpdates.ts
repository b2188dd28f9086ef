/*
 * Connects the bundle updater to the page: offers and progress go out as events, and the page's
 * requests to check, apply and confirm an update come in through the bridge. The updater exists
 * only in an installed program outside development. Without it, starting, stopping and checking do
 * nothing, and applying returns an error.
 */
import { messageOf } from '../../common/messageOf';
import { version } from '../../package.json';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { bundleUpdater } from '../updates/bundleUpdater';
import { tellLauncher } from '../updates/tellLauncher';

interface UpdateOffer {
  version: string;
  releaseNotes: string;
  /** The sailor can't postpone it. */
  mandatory: boolean;
}

/** Offers and installs updates of the program, if the address and key of a publisher are configured. */
export const service = ({ environment, outsideServices, window }: Host) => {
  const { isDev, installedVersion, userDataFolder } = environment;
  const { url, key: publicKey } = outsideServices.appUpdates;
  // An empty variable counts as unset here, so the configured address is used then too.
  const manifestUrl = process.env.BRIVANTA_UPDATE_MANIFEST_URL || url;
  // Both emitters do nothing until the bridge events below replace them. The updater calls them
  // through arrow functions, so it uses the replacement although it was created earlier.
  let emitOffer: (offer: UpdateOffer) => void = () => {};
  let emitProgress: (percent: number) => void = () => {};
  const updater =
    !isDev && installedVersion && manifestUrl && publicKey
      ? bundleUpdater({
          manifestUrl,
          publicKey,
          version,
          installedVersion,
          userDataFolder,
          onAvailable: (offer) => emitOffer(offer),
          async restart() {
            // The launcher has to know of the restart before the window goes. If telling it fails,
            // the window stays open.
            await tellLauncher('restart');
            await window()?.close();
          },
        })
      : null;
  return {
    lifecycle: { start: () => updater?.startUpdateChecks(), stop: () => updater?.stopUpdateChecks() },
    bridge: {
      appUpdate: {
        check: bridgeMethod('app-update:check', async () => updater?.checkOnce()),
        apply: bridgeMethod(
          'app-update:apply',
          async (): Promise<{ ok: true } | { ok: false; error: string }> => {
            try {
              // Thrown so that the catch below gives the page the same kind of result as for a
              // failed update.
              if (!updater) throw new Error('No pending update');
              await updater.applyPendingUpdate((percent) => emitProgress(percent));
              return { ok: true };
            } catch (error) {
              return { ok: false, error: messageOf(error) };
            }
          },
        ),
        /** Called by the page once it has loaded. A new update, which is on trial until then, is kept. */
        works: bridgeMethod('app-update:works', () => tellLauncher('works')),
        onAvailable: bridgeEvent<UpdateOffer>('app-update-available', (emit) => {
          emitOffer = emit;
        }),
        onProgress: bridgeEvent<number>('app-update-progress', (emit) => {
          emitProgress = emit;
        }),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
