import { create } from 'zustand';
import { messageOf } from '../../../common/messageOf';
import { desktopBridge } from '../../core/net/desktopBridge';

interface Offer {
  version: string;
  releaseNotes: string;
  mandatory: boolean;
}

type Step =
  { name: 'available' } | { name: 'downloading'; percent: number } | { name: 'failed'; error: string };

interface AppUpdate {
  offer: Offer | null;
  step: Step;
  install(): Promise<void>;
  putOff(): void;
}

/** The newer version of the program that the host offers, and the state of its installation. */
export const useAppUpdate = create<AppUpdate>()((set) => ({
  offer: null,
  step: { name: 'available' },
  async install() {
    set({ step: { name: 'downloading', percent: 0 } });
    const result = await desktopBridge()
      ?.appUpdate.apply()
      .catch((error) => ({ ok: false as const, error: messageOf(error) }));
    if (result && !result.ok) set({ step: { name: 'failed', error: result.error } });
  },
  putOff: () => set({ offer: null }),
}));

/** After this time the window counts as working. */
const WORKS_AFTER_MS = 3000;

/**
 * Subscribes to the host's updates. Also confirms to the host that this version works: if that confirmation is missing after an
 * update, the host restores the previous version. Returns the clean-up function.
 */
export function followUpdates(): () => void {
  const updates = desktopBridge()?.appUpdate;
  const timer = setTimeout(() => void updates?.works(), WORKS_AFTER_MS);
  const cleanUps = [
    () => clearTimeout(timer),
    updates?.onAvailable((offer) => {
      const { step } = useAppUpdate.getState();
      useAppUpdate.setState({ offer, step: step.name === 'downloading' ? step : { name: 'available' } });
    }),
    updates?.onProgress((percent) => useAppUpdate.setState({ step: { name: 'downloading', percent } })),
  ];
  return () => {
    for (const cleanUp of cleanUps) cleanUp?.();
  };
}
