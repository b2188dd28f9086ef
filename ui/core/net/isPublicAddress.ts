/** Top-level names for devices on a local network: only the router or the devices themselves resolve them. */
const LOCAL_NAMES = /^(local|localhost|localdomain|lan|home|arpa|internal|intranet|private|corp)$/;

/** Whether an address is that of a public web site, and can't belong to a device on the boat's network. */
export function isPublicAddress(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, hostname } = new URL(address);
  const [topLevel = '', ...domain] = hostname.replace(/\.$/, '').split('.').reverse();
  const isIpAddress = /^\d/.test(topLevel);
  return protocol === 'https:' && domain.length > 0 && !isIpAddress && !LOCAL_NAMES.test(topLevel);
}

/**
 * Whether the page may show a picture of which an outside service has named the address. It requests the address at once, and some
 * devices on board are switched by a request.
 */
export const isPictureAddress = (address: string): boolean =>
  address.startsWith('data:image/') || isPublicAddress(address);
