import { BitReader } from './bitReader';

/** Decoder for adaptive entropy coding (CCSDS 121.0), in which some GRIB files pack their values. */

/** Bits of `AecOptions.flags`. */
export const AEC_DATA_SIGNED = 1;
/** Samples are stored as differences. Each interval starts with a reference sample. */
export const AEC_DATA_PREPROCESS = 8;
/** Short option identifiers for small samples. */
export const AEC_RESTRICTED = 16;

/** "Remainder of segment": this zero-block count means that all blocks up to the segment's end are zero. */
const AEC_ROS = 5;
const SEGMENT_BLOCKS = 64;

/** Parameters of the encoding, from the GRIB message. */
export interface AecOptions {
  bitsPerSample: number;
  blockSize: number;
  /** Reference sample interval: the number of blocks from one reference sample to the next. */
  rsi: number;
  flags: number;
  numSamples: number;
}

/** Second extension option, in which a code stands for two samples: for each code their sum, and the first code with that sum. */
const AEC_SECOND_EXTENSION_TABLE: [sum: number, first: number][] = [];
for (let sum = 0; sum <= 12; sum++) {
  const first = AEC_SECOND_EXTENSION_TABLE.length;
  for (let i = 0; i <= sum; i++) AEC_SECOND_EXTENSION_TABLE.push([sum, first]);
}

/** Width of the option identifier that each block begins with. */
function identifierBits(bits: number, flags: number): number {
  if (bits > 16) return 5;
  if (bits > 8) return 4;
  if (flags & AEC_RESTRICTED) return bits <= 2 ? 1 : 2;
  return 3;
}

/** Decodes pairs of samples. Where a reference sample takes the first place, only the second of the pair is stored. */
function readSecondExtension(reader: BitReader, samples: Uint32Array, from: number, to: number) {
  for (let index = from; index < to; ) {
    const code = reader.readZeros();
    const pair = AEC_SECOND_EXTENSION_TABLE[code];
    if (!pair) throw new Error('AEC: second-extension overflow');
    const second = code - pair[1];
    if (index % 2 === 0) samples[index++] = pair[0] - second;
    samples[index++] = second;
  }
}

/** Restores the samples of one interval from their differences. */
function undoPrediction(
  samples: Int32Array | Uint32Array,
  from: number,
  to: number,
  bits: number,
  signed: boolean,
) {
  const middle = signed ? 0 : 2 ** (bits - 1);
  const lowest = signed ? -(2 ** (bits - 1)) : 0;
  const highest = lowest + 2 ** bits - 1;
  let sample = samples[from] as number;
  if (signed && sample > highest) sample -= 2 ** bits;
  samples[from] = sample;
  for (let i = from + 1; i < to; i++) {
    const difference = samples[i] as number;
    const half = (difference >>> 1) + (difference & 1);
    const upper = sample >= middle;
    // An even difference goes up by half, an odd one down. Written without a branch, which would be mispredicted.
    if (half <= (upper ? highest - sample : sample - lowest))
      sample += (difference >>> 1) ^ -(difference & 1);
    else sample = upper ? highest - difference : lowest + difference;
    samples[i] = sample;
  }
}

/** Decodes `numSamples` samples, signed or unsigned as the flags say. Throws when the data end early. */
export function decodeCcsdsAec(bytes: Uint8Array, options: AecOptions): Int32Array | Uint32Array {
  const { bitsPerSample, blockSize, rsi, flags, numSamples } = options;
  if (!(bitsPerSample >= 1 && bitsPerSample <= 32))
    throw new Error(`AEC: invalid bitsPerSample ${bitsPerSample}`);
  if (!(blockSize >= 2 && blockSize <= 256) || blockSize % 2 !== 0)
    throw new Error(`AEC: invalid blockSize ${blockSize}`);
  if (!(rsi >= 1 && rsi <= 4096)) throw new Error(`AEC: invalid rsi ${rsi}`);

  const signed = (flags & AEC_DATA_SIGNED) !== 0;
  const predicted = (flags & AEC_DATA_PREPROCESS) !== 0;
  const idBits = identifierBits(bitsPerSample, flags);
  const uncompressed = 2 ** idBits - 1;
  const reader = new BitReader(bytes);
  const samples = new Uint32Array(Math.ceil(numSamples / blockSize) * blockSize);
  // The same memory as signed integers, which are faster to compute with.
  const integers = bitsPerSample < 31 ? new Int32Array(samples.buffer) : samples;

  for (let start = 0; start < samples.length; start += rsi * blockSize) {
    const end = Math.min(start + rsi * blockSize, samples.length);
    let index = start;
    while (index < end) {
      const id = reader.read(idBits);
      const blockEnd = index + blockSize;
      const ref = predicted && index === start ? 1 : 0;
      const block = (index - start) / blockSize;
      const paired = id === 0 && reader.read(1) === 1;
      if (ref && id !== uncompressed) samples[index++] = reader.read(bitsPerSample);
      if (id === uncompressed) {
        reader.addRun(samples, index, blockEnd, bitsPerSample);
      } else if (id > 0) {
        // Split samples: first the high bits of all samples, as counts of zeros, then their lowest `id - 1` bits.
        reader.readZerosRun(samples, index, blockEnd, id - 1);
        reader.addRun(samples, index, blockEnd, id - 1);
      } else if (paired) {
        readSecondExtension(reader, samples, index, blockEnd);
      } else {
        // A run of blocks whose samples are all zero.
        let zeroBlocks = reader.readZeros() + 1;
        if (zeroBlocks === AEC_ROS)
          zeroBlocks = Math.min(rsi - block, SEGMENT_BLOCKS - (block % SEGMENT_BLOCKS));
        else if (zeroBlocks > AEC_ROS) zeroBlocks--;
        index = start + (block + zeroBlocks) * blockSize;
        continue;
      }
      index = blockEnd;
    }
    if (predicted) undoPrediction(integers, start, end, bitsPerSample, signed);
  }
  return signed ? new Int32Array(samples.buffer, 0, numSamples) : samples.subarray(0, numSamples);
}
