/** Where the host speaks with an autopilot for the page; its host and port stand in `address`. */
export const PYPILOT_RELAY_PATH = '/pypilot';

export const PYPILOT_DEFAULT_PORT = 23322;
