/** A Signal K server found on the network. */
export interface SignalKServerInfo {
  name: string;
  host: string;
  port: number;
  /** Address that this computer can reach. */
  url: string;
  version?: string;
  addresses: string[];
}
