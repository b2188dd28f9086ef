// Types of the services panel, in which the page shows and controls the host's local services.

import type { Words } from './fault';

/** Status text of a local service: in English only, or in both languages. */
export type ServiceMessage = string | Words;

/** One of the host's local services, as the services panel lists it. */
export interface ServiceDescriptor {
  id: string;
  label: Words;
  /** How it runs. */
  kind: 'python' | 'host' | 'binary' | 'docker';
  /** Ports that it may listen on. */
  ports: number[];
  description: Words;
  autoStart: boolean;
}

export interface ServiceState {
  id: string;
  status: 'running' | 'starting' | 'stopped' | 'error' | 'unknown';
  message: ServiceMessage;
  endpoint: string | null;
  actualPort: number | null;
}

export type ListedService = ServiceDescriptor & ServiceState;

export interface ServiceActionResult {
  ok: boolean;
  message: Words;
}

/** A process that occupies a port. */
export interface PortHolder {
  pid: number;
  command: string;
  user?: string;
}

/** Whether a port is in use, and by which processes. */
export interface PortReport {
  port: number;
  inUse: boolean;
  holders: PortHolder[];
  /** The registered service that owns the port right now. */
  ourService?: string;
}
