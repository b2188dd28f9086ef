import { useCallback, useEffect, useRef, useState } from 'react';
import type { SignalKServerInfo } from '../../../common/signalKServer';
import { desktopBridge } from '../../core/net/desktopBridge';
import { discoverSignalKServers } from './discoverSignalKServers';

/** The host's search for servers on the network; null on the web. */
export const getSignalKDiscoveryBridge = () => desktopBridge()?.signalkDiscovery ?? null;

/** Searches for Signal K servers while the view is shown: on the network in the desktop program, else at a few addresses. */
export function useSignalKDiscovery() {
  const [servers, setServers] = useState<readonly SignalKServerInfo[]>([]);
  const [scanning, setScanning] = useState(false);
  const isMounted = useRef(false);

  const scan = useCallback(async () => {
    setScanning(true);
    const discovered = await discoverSignalKServers();
    if (!isMounted.current) return;
    setServers(discovered);
    setScanning(false);
  }, []);

  useEffect(() => {
    isMounted.current = true;
    const host = getSignalKDiscoveryBridge();
    const unsubscribe = host?.onServersChanged(setServers);
    if (host) host.getServers().then(setServers, () => {});
    else void scan();
    return () => {
      isMounted.current = false;
      unsubscribe?.();
    };
  }, [scan]);

  const refresh = useCallback(() => {
    const host = getSignalKDiscoveryBridge();
    if (host) host.refresh().then(setServers, () => {});
    else void scan();
  }, [scan]);
  return { servers, scanning, refresh };
}
