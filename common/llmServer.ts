import type { ServiceMessage } from './servicesRegistry';

/** Status of the language model on this computer. */
export interface LlmServerStatus {
  state: 'stopped' | 'downloading' | 'starting' | 'running' | 'error';
  message: ServiceMessage;
  /** The port that it listens on, once it has been started. */
  port?: number;
  /** Percent, while downloading something of known size. */
  progress?: number;
  /** Neither installed nor downloadable at the moment. */
  isMissing?: boolean;
  /** Size of the download that can install it. */
  offeredBytes?: number;
}
