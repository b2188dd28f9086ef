// Large arrays for a worker. The page copies up to hundreds of megabytes for it, so it sends them in slices and stays responsive.

type Numbers = Float32Array | Uint32Array | Int16Array | Uint8Array;
type Arrays = Record<string, Numbers | undefined>;

export interface Slice {
  name: string;
  values: Numbers;
  offset: number;
  /** Length of the whole array. */
  length: number;
}

/** Numbers in one slice: a megabyte. */
const SLICE_LENGTH = 2 ** 18;

/** Yields to the event loop. A timer would be throttled while the window is hidden. */
const nextTask = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });

/** Posts all arrays, slice by slice. `post` gets the buffer that it can transfer. */
export async function sendInSlices(
  arrays: object & Arrays,
  post: (slice: Slice, transferred: Transferable[]) => void,
) {
  for (const [name, array] of Object.entries(arrays)) {
    if (!array) continue; // e.g. a weather file without waves
    for (let offset = 0; offset < array.length; offset += SLICE_LENGTH) {
      const values = array.slice(offset, offset + SLICE_LENGTH);
      post({ name, values, offset, length: array.length }, [values.buffer]);
      await nextTask();
    }
  }
}

/** The worker's side: adds a slice to the arrays that are being received. */
export function receiveSlice(arrays: Record<string, Numbers>, { name, values, offset, length }: Slice) {
  const SameTypedArray = values.constructor as new (length: number) => Numbers;
  arrays[name] ??= new SameTypedArray(length);
  arrays[name].set(values as never, offset);
}
