import { useCallback, useEffect, useRef, useState } from 'react';
import type { ListedService, PortReport } from '../../../common/servicesRegistry';
import { desktopBridge } from '../net/desktopBridge';

interface ServicesNow {
  services: readonly ListedService[];
  ports: readonly PortReport[];
}

const REFRESH_MS = 5000;

/** The local services and their ports, polled for as long as the panel is open. Null before the first answer. */
export function useServices() {
  const [now, setNow] = useState<ServicesNow | null>(null);
  const [asking, setAsking] = useState(false);
  const newest = useRef(0);

  const refresh = useCallback(async () => {
    const host = desktopBridge()?.services;
    if (!host) return;
    const question = ++newest.current;
    setAsking(true);
    const answer = await Promise.all([host.list(), host.reportPorts()]).catch(() => null);
    if (question !== newest.current) return;
    setAsking(false);
    if (answer) setNow({ services: answer[0], ports: answer[1] });
  }, []);

  useEffect(() => {
    void refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    return () => {
      clearInterval(timer);
      newest.current++; // nobody waits for the last answer
    };
  }, [refresh]);
  return { now, asking, refresh };
}
