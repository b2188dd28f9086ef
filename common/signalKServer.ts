/** A Signal K server found on the network. */
export interface SignalKServerInfo {
  name: string;
  host: string;
  port: number;
  /** Where it can be reached from this computer. */
  url: string;
  version?: string;
  addresses: string[];
}
