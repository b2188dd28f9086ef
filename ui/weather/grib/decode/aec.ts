import { BitReader } from './bitReader';

/** The adaptive entropy decoder of CCSDS 121.0, for samples of up to 32 bits. */

export const AEC_DATA_SIGNED = 1;
/** The samples are differences, and each interval starts with a whole one. */
export const AEC_DATA_PREPROCESS = 8;
/** Short option identifiers for small samples. */
export const AEC_RESTRICTED = 16;

/** The zero-block count that means: the rest of the segment. */
const AEC_ROS = 5;
const SEGMENT_BLOCKS = 64;

export interface AecOptions {
  bitsPerSample: number;
  blockSize: number;
  /** Blocks from one reference sample to the next. */
  rsi: number;
  flags: number;
  numSamples: number;
}

/** For each code of a pair of samples: their sum, and the first code with that sum. */
const AEC_SECOND_EXTENSION_TABLE: [sum: number, first: number][] = [];
for (let sum = 0; sum <= 12; sum++) {
  const first = AEC_SECOND_EXTENSION_TABLE.length;
  for (let i = 0; i <= sum; i++) AEC_SECOND_EXTENSION_TABLE.push([sum, first]);
}

function identifierBits(bits: number, flags: number): number {
  if (bits > 16) return 5;
  if (bits > 8) return 4;
  if (flags & AEC_RESTRICTED) return bits <= 2 ? 1 : 2;
  return 3;
}

/** Each code stands for two samples; beside a reference sample, only the second of them counts. */
function readSecondExtension(reader: BitReader, samples: Uint32Array, from: number, to: number) {
  for (let at = from; at < to; ) {
    const code = reader.readZeros();
    const pair = AEC_SECOND_EXTENSION_TABLE[code];
    if (!pair) throw new Error('AEC: second-extension overflow');
    const second = code - pair[1];
    if (at % 2 === 0) samples[at++] = pair[0] - second;
    samples[at++] = second;
  }
}

/** Turns the differences of one interval back into samples. */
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
  let x = samples[from] as number;
  if (signed && x > highest) x -= 2 ** bits;
  samples[from] = x;
  for (let i = from + 1; i < to; i++) {
    const d = samples[i] as number;
    const half = (d >>> 1) + (d & 1);
    const upper = x >= middle;
    // An even difference goes up by its half, an odd one down; without a branch, because nobody can foresee it.
    if (half <= (upper ? highest - x : x - lowest)) x += (d >>> 1) ^ -(d & 1);
    else x = upper ? highest - d : lowest + d;
    samples[i] = x;
  }
}

/** The samples, signed or not as the flags say. Data that end early are an error, not zeros. */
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
  // The same memory, in the kind of numbers that is worked with fastest.
  const integers = bitsPerSample < 31 ? new Int32Array(samples.buffer) : samples;

  for (let start = 0; start < samples.length; start += rsi * blockSize) {
    const end = Math.min(start + rsi * blockSize, samples.length);
    let at = start;
    while (at < end) {
      const id = reader.read(idBits);
      const blockEnd = at + blockSize;
      const ref = predicted && at === start ? 1 : 0;
      const block = (at - start) / blockSize;
      const paired = id === 0 && reader.read(1) === 1;
      if (ref && id !== uncompressed) samples[at++] = reader.read(bitsPerSample);
      if (id === uncompressed) {
        reader.addRun(samples, at, blockEnd, bitsPerSample);
      } else if (id > 0) {
        reader.readZerosRun(samples, at, blockEnd, id - 1);
        reader.addRun(samples, at, blockEnd, id - 1);
      } else if (paired) {
        readSecondExtension(reader, samples, at, blockEnd);
      } else {
        let zeroBlocks = reader.readZeros() + 1;
        if (zeroBlocks === AEC_ROS)
          zeroBlocks = Math.min(rsi - block, SEGMENT_BLOCKS - (block % SEGMENT_BLOCKS));
        else if (zeroBlocks > AEC_ROS) zeroBlocks--;
        at = start + (block + zeroBlocks) * blockSize;
        continue;
      }
      at = blockEnd;
    }
    if (predicted) undoPrediction(integers, start, end, bitsPerSample, signed);
  }
  return signed ? new Int32Array(samples.buffer, 0, numSamples) : samples.subarray(0, numSamples);
}
