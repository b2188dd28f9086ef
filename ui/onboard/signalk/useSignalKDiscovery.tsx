import { useCallback, useEffect, useRef, useState } from 'react';
import type { SignalKServerInfo } from '../../../common/signalKServer';
import { desktopBridge } from '../../core/net/desktopBridge';
import { discoverSignalKServers } from './discoverSignalKServers';

/** The host's list of servers; null on the web. */
export const getSignalKDiscoveryBridge = () => desktopBridge()?.signalkDiscovery ?? null;

/** The Signal K servers on the boat's network, for as long as the view is shown. */
export function useSignalKDiscovery() {
  const [servers, setServers] = useState<readonly SignalKServerInfo[]>([]);
  const [scanning, setScanning] = useState(false);
  const looking = useRef(false);

  const scan = useCallback(async () => {
    setScanning(true);
    const found = await discoverSignalKServers();
    if (!looking.current) return;
    setServers(found);
    setScanning(false);
  }, []);

  useEffect(() => {
    looking.current = true;
    const host = getSignalKDiscoveryBridge();
    const unsubscribe = host?.onServersChanged(setServers);
    if (host) host.getServers().then(setServers, () => {});
    else void scan();
    return () => {
      looking.current = false;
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
