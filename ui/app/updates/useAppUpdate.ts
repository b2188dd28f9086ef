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

/** The newer version of the program that can be installed, until the sailor puts it off. */
export const useAppUpdate = create<AppUpdate>()((set) => ({
  offer: null,
  step: { name: 'available' },
  async install() {
    set({ step: { name: 'downloading', percent: 0 } });
    const answer = await desktopBridge()
      ?.appUpdate.apply()
      .catch((error) => ({ ok: false as const, error: messageOf(error) }));
    if (answer && !answer.ok) set({ step: { name: 'failed', error: answer.error } });
  },
  putOff: () => set({ offer: null }),
}));

/** A window that fails has done so by then. */
const STANDS_AFTER_MS = 3000;

/** Listens for as long as the window is open, and tells the host that it works. */
export function followUpdates(): () => void {
  const updates = desktopBridge()?.appUpdate;
  const timer = setTimeout(() => void updates?.works(), STANDS_AFTER_MS);
  const stops = [
    () => clearTimeout(timer),
    updates?.onAvailable((offer) => {
      const { step } = useAppUpdate.getState();
      useAppUpdate.setState({ offer, step: step.name === 'downloading' ? step : { name: 'available' } });
    }),
    updates?.onProgress((percent) => useAppUpdate.setState({ step: { name: 'downloading', percent } })),
  ];
  return () => {
    for (const stop of stops) stop?.();
  };
}
