/** Reads bit fields, the most significant bit first, by way of 32-bit words. */
export class BitReader {
  private readonly view: DataView;
  private readonly length: number;
  /** Bits read so far. */
  position = 0;

  constructor(bytes: Uint8Array) {
    if (bytes.length >= 2 ** 28) throw new RangeError('Bit positions would not fit into 32 bits');
    // Spare octets, so that a word may be read across the end.
    const padded = new Uint8Array(bytes.length + 8);
    padded.set(bytes);
    this.view = new DataView(padded.buffer);
    this.length = bytes.length * 8;
  }

  /** An unsigned field of 0 to 32 bits. */
  read(bits: number): number {
    if (bits === 0) return 0;
    if (bits > 32) throw new RangeError(`Fields of ${bits} bits are too wide`);
    const { position, view } = this;
    this.moveTo(position + bits);
    const shift = position & 7;
    const word = view.getUint32(position >>> 3) << shift;
    const rest = bits + shift > 32 ? view.getUint8((position >>> 3) + 4) >>> (8 - shift) : 0;
    return (word | rest) >>> (32 - bits);
  }

  /** Fields of one width, each added to what stands at its place. */
  addRun(values: Uint32Array | Float64Array, from: number, to: number, bits: number) {
    const { position, view } = this;
    if (bits === 0) return;
    if (bits > 25) {
      for (let i = from; i < to; i++) values[i] = (values[i] as number) + this.read(bits);
      return;
    }
    this.moveTo(position + (to - from) * bits);
    const unused = 32 - bits;
    for (let i = from, at = position; i < to; i++, at += bits) {
      values[i] = (values[i] as number) + ((view.getUint32(at >>> 3) << (at & 7)) >>> unused);
    }
  }

  /** How many 0 bits stand before the next 1 bit, which is read too. */
  readZeros(): number {
    let at = this.position;
    let word = this.view.getUint32(at >>> 3) << (at & 7);
    while (word === 0) {
      at += 32 - (at & 7);
      if (at >= this.length) throw new RangeError('The data end early');
      word = this.view.getUint32(at >>> 3);
    }
    at += Math.clz32(word);
    const zeros = at - this.position;
    this.moveTo(at + 1);
    return zeros;
  }

  /** Counts of 0 bits, each put in its place times 2 ** scale. */
  readZerosRun(values: Uint32Array, from: number, to: number, scale: number) {
    const { view } = this;
    let at = this.position;
    /** What is left of the last word that was read; 0 when no 1 bit is left in it. */
    let word = 0;
    for (let i = from; i < to; i++) {
      if (word === 0) word = view.getUint32(at >>> 3) << (at & 7);
      if (word === 0) {
        this.position = at;
        values[i] = this.readZeros() << scale;
        at = this.position;
      } else {
        const zeros = Math.clz32(word);
        at += zeros + 1;
        word = (word << zeros) << 1; // in two steps, since a shift by 32 does nothing
        values[i] = zeros << scale;
      }
    }
    this.moveTo(at);
  }

  /** On to the next whole octet. */
  align() {
    this.position = (this.position + 7) & ~7;
  }

  private moveTo(position: number) {
    if (position > this.length) throw new RangeError('The data end early');
    this.position = position;
  }
}
