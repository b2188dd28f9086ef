import { desktopBridge } from './desktopBridge';
import { useHostStatus } from './useHostStatus';

/** The host's status of its language model, as long as the view is shown. */
export function useLocalLlm() {
  const llm = desktopBridge()?.llm;
  const status = useHostStatus(llm);
  return { status, restart: () => void llm?.restart().catch(() => {}) }; // the status tells what became of it
}
