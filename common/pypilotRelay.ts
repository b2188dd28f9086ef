/** Path of the host's relay to a pypilot autopilot. The query's `address` holds the autopilot's host and port. */
export const PYPILOT_RELAY_PATH = '/pypilot';

export const PYPILOT_DEFAULT_PORT = 23322;
