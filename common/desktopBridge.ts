/**
 * The page's interface to the host process, available as `window.desktopBridge`. Services in `host/services` add their members
 * to this type.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the services add members by declaration merging
export interface DesktopBridge {}
