/** Path of the host's relay to the public AIS stream: that service refuses connections from a web page. */
export const AIS_RELAY_PATH = '/ais-stream';
