/** Every symbol that was ever drawn, some dozens at most. */
const images = new Map<string, { image: HTMLImageElement; ready: Promise<void> }>();

function load(address: string) {
  const known = images.get(address);
  if (known) return known;
  const image = new Image();
  image.src = address;
  const loading = { image, ready: image.decode().catch(() => {}) }; // a place without its symbol is drawn as a disc
  images.set(address, loading);
  return loading;
}

/** Resolves when all of them can be drawn. */
export const loadSymbols = async (addresses: Iterable<string>) => {
  await Promise.all([...new Set(addresses)].map((address) => load(address).ready));
};

/** The symbol's picture; null before it has loaded. */
export function encSymbolImage(address: string): HTMLImageElement | null {
  const { image } = load(address);
  return image.complete && image.width > 0 ? image : null;
}
