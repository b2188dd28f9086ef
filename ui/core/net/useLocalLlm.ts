import { useEffect, useState } from 'react';
import type { LlmServerStatus } from '../../../common/llmServer';
import { desktopBridge } from './desktopBridge';

/** The host's status of its language model, as long as the view is shown. */
export function useLocalLlm() {
  const [status, setStatus] = useState<LlmServerStatus | null>(null);
  useEffect(() => {
    const host = desktopBridge()?.llm;
    if (!host) return;
    let heard = false;
    const stop = host.onStatusChanged((next) => {
      heard = true;
      setStatus(next);
    });
    // An event that came first is newer than this answer.
    host.getStatus().then(
      (first) => heard || setStatus(first),
      () => {},
    );
    return () => {
      heard = true;
      stop();
    };
  }, []);
  const restart = async () => {
    const next = await desktopBridge()
      ?.llm?.restart()
      .catch(() => null);
    if (next) setStatus(next);
  };
  return { status, restart };
}
