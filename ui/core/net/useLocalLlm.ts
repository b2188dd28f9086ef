import { desktopBridge } from './desktopBridge';
import { useHostStatus } from './useHostStatus';

/** The status of the host's language model, and a function to restart it. */
export function useLocalLlm() {
  const llm = desktopBridge()?.llm;
  const status = useHostStatus(llm);
  const restart = () => {
    llm?.restart().catch(() => {}); // a failure shows in the status
  };
  return { status, restart };
}
