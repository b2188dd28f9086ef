import { useEffect, useState } from 'react';

interface HostService<Status> {
  getStatus(): Promise<Status>;
  onStatusChanged(listener: (status: Status) => void): () => void;
}

/** The current status of one of the host's services. Null until the host has responded, and without a service. */
export function useHostStatus<Status>(service: HostService<Status> | undefined): Status | null {
  const [status, setStatus] = useState<Status | null>(null);
  useEffect(() => {
    if (!service) return;
    let isSuperseded = false;
    const unsubscribe = service.onStatusChanged((next) => {
      isSuperseded = true;
      setStatus(next);
    });
    service.getStatus().then(
      (first) => {
        // An event that arrived before this response is newer.
        if (!isSuperseded) setStatus(first);
      },
      () => {},
    );
    return () => {
      isSuperseded = true;
      unsubscribe();
    };
  }, [service]);
  return status;
}
