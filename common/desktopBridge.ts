/**
 * The page's only way to the host, found as `desktopBridge` on the window. Each local service of the host adds its own
 * members, with the types that they have there: see `host/services`.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the services add members by declaration merging
export interface DesktopBridge {}
