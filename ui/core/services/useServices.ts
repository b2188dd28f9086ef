import { useCallback, useEffect, useRef, useState } from 'react';
import type { ListedService, PortReport } from '../../../common/servicesRegistry';
import { desktopBridge } from '../net/desktopBridge';

interface ServicesNow {
  services: readonly ListedService[];
  ports: readonly PortReport[];
}

const REFRESH_MS = 5000;

/**
 * The local services and their ports, polled while the calling view is mounted. `now` is null before the first response.
 */
export function useServices() {
  const [now, setNow] = useState<ServicesNow | null>(null);
  const [asking, setAsking] = useState(false);
  const lastRequestId = useRef(0);

  const refresh = useCallback(async () => {
    const host = desktopBridge()?.services;
    if (!host) return;
    const requestId = ++lastRequestId.current;
    setAsking(true);
    const result = await Promise.all([host.list(), host.reportPorts()]).catch(() => null);
    if (requestId !== lastRequestId.current) return;
    setAsking(false);
    if (result) setNow({ services: result[0], ports: result[1] });
  }, []);

  useEffect(() => {
    void refresh();
    const timer = setInterval(refresh, REFRESH_MS);
    return () => {
      clearInterval(timer);
      lastRequestId.current++; // a pending response is ignored
    };
  }, [refresh]);
  return { now, asking, refresh };
}
