/** Reads bit fields from bytes, the most significant bit first. Works on 32-bit words for speed. */
export class BitReader {
  private readonly view: DataView;
  private readonly length: number;
  /** In bits from the start. */
  position = 0;

  constructor(bytes: Uint8Array) {
    if (bytes.length >= 2 ** 28) throw new RangeError('Bit positions would not fit into 32 bits');
    // Padded, so that a word can be read across the end.
    const padded = new Uint8Array(bytes.length + 8);
    padded.set(bytes);
    this.view = new DataView(padded.buffer);
    this.length = bytes.length * 8;
  }

  /** Reads an unsigned field of 0 to 32 bits. */
  read(bits: number): number {
    if (bits === 0) return 0;
    if (bits > 32) throw new RangeError(`Fields of ${bits} bits are too wide`);
    const { position, view } = this;
    this.moveTo(position + bits);
    const shift = position & 7;
    const word = view.getUint32(position >>> 3) << shift;
    const lastBits = bits + shift > 32 ? view.getUint8((position >>> 3) + 4) >>> (8 - shift) : 0;
    return (word | lastBits) >>> (32 - bits);
  }

  /** Reads fields of equal width and adds each to the value at its index. */
  addRun(values: Uint32Array | Float64Array, from: number, to: number, bits: number) {
    const { position, view } = this;
    if (bits === 0) return;
    // A field begins up to 7 bits after the start of a byte, so a wider one may not fit into the 32-bit word read there.
    if (bits > 25) {
      for (let i = from; i < to; i++) values[i] = (values[i] as number) + this.read(bits);
      return;
    }
    this.moveTo(position + (to - from) * bits);
    const unused = 32 - bits;
    for (let i = from, offset = position; i < to; i++, offset += bits) {
      values[i] = (values[i] as number) + ((view.getUint32(offset >>> 3) << (offset & 7)) >>> unused);
    }
  }

  /** Counts the 0 bits before the next 1 bit, and moves past that 1 bit. */
  readZeros(): number {
    let offset = this.position;
    let word = this.view.getUint32(offset >>> 3) << (offset & 7);
    while (word === 0) {
      offset += 32 - (offset & 7);
      if (offset >= this.length) throw new RangeError('The data end early');
      word = this.view.getUint32(offset >>> 3);
    }
    offset += Math.clz32(word);
    const zeros = offset - this.position;
    this.moveTo(offset + 1);
    return zeros;
  }

  /** Like repeated calls of `readZeros`. Stores each count in `values`, shifted left by `scale` bits. */
  readZerosRun(values: Uint32Array, from: number, to: number, scale: number) {
    const { view } = this;
    let offset = this.position;
    /** The unread bits of the present word; 0 when there is no 1 bit among them. */
    let word = 0;
    for (let i = from; i < to; i++) {
      if (word === 0) word = view.getUint32(offset >>> 3) << (offset & 7);
      if (word === 0) {
        this.position = offset;
        values[i] = this.readZeros() << scale;
        offset = this.position;
      } else {
        const zeros = Math.clz32(word);
        offset += zeros + 1;
        word = (word << zeros) << 1; // two shifts, since a shift by 32 does nothing
        values[i] = zeros << scale;
      }
    }
    this.moveTo(offset);
  }

  /** Skips to the next octet boundary. */
  align() {
    this.position = (this.position + 7) & ~7;
  }

  private moveTo(position: number) {
    if (position > this.length) throw new RangeError('The data end early');
    this.position = position;
  }
}
