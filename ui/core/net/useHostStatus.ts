import { useEffect, useState } from 'react';

interface HostService<Status> {
  getStatus(): Promise<Status>;
  onStatusChanged(listener: (status: Status) => void): () => void;
}

/** Status of a service of the host, for as long as the view is shown. Null before it is known. */
export function useHostStatus<Status>(service: HostService<Status> | undefined): Status | null {
  const [status, setStatus] = useState<Status | null>(null);
  useEffect(() => {
    if (!service) return;
    let heard = false;
    const stop = service.onStatusChanged((next) => {
      heard = true;
      setStatus(next);
    });
    // An event that came first is newer than this answer.
    service.getStatus().then(
      (first) => heard || setStatus(first),
      () => {},
    );
    return () => {
      heard = true;
      stop();
    };
  }, [service]);
  return status;
}
