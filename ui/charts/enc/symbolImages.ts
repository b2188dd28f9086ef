/** Cache of all symbols that were drawn, by their data URLs. There are a few dozen, and one for each depth of a danger. */
const images = new Map<string, { image: HTMLImageElement; ready: Promise<void> }>();

function load(address: string) {
  const cached = images.get(address);
  if (cached) return cached;
  const image = new Image();
  image.src = address;
  const ready = image.decode().catch(() => {}); // an object without its symbol is drawn as a disc
  const entry = { image, ready };
  images.set(address, entry);
  return entry;
}

/** Loads symbols. Resolves when all of them can be drawn. */
export const loadSymbols = async (addresses: Iterable<string>) => {
  await Promise.all([...new Set(addresses)].map((address) => load(address).ready));
};

/** Returns a symbol's image, or null until it has loaded. */
export function encSymbolImage(address: string): HTMLImageElement | null {
  const { image } = load(address);
  return image.complete && image.width > 0 ? image : null;
}
