/** Where the host listens to the public stream of ships for the page, which that service refuses. */
export const AIS_RELAY_PATH = '/ais-stream';
