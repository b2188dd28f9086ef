import type { ListedService, PortReport } from '../../../common/servicesRegistry';

/** The ports that more than one service claims, with the ids of those services. */
export function portConflicts(services: readonly ListedService[]): { port: number; ids: string[] }[] {
  const ports = new Set(services.flatMap((service) => service.ports));
  return [...ports]
    .map((port) => ({
      port,
      ids: services.filter((service) => service.ports.includes(port)).map(({ id }) => id),
    }))
    .filter(({ ids }) => ids.length > 1);
}

/** The ports of a service on which another process listens. */
export function blockedPorts({ id, ports }: ListedService, reports: readonly PortReport[]): PortReport[] {
  return reports.filter(({ port, inUse, ourService }) => ports.includes(port) && inUse && ourService !== id);
}

/** The ports on which a process listens that belongs to no service of ours. */
export function otherListeners(reports: readonly PortReport[]): PortReport[] {
  return reports.filter(({ inUse, ourService, holders }) => inUse && !ourService && holders.length > 0);
}
