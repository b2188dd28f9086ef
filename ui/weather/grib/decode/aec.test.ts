import { expect, test } from 'vitest';
import { AEC_DATA_PREPROCESS, decodeCcsdsAec } from './aec';

// AEC is a compression that some GRIB files use. Valid streams are tested with whole files, in parseGrib2.test.ts.
const validOptions = { bitsPerSample: 12, blockSize: 8, rsi: 64, flags: AEC_DATA_PREPROCESS, numSamples: 64 };
const nothing = new Uint8Array(4);

test.each([
  { options: { ...validOptions, bitsPerSample: 33 }, message: 'AEC: invalid bitsPerSample 33' },
  { options: { ...validOptions, blockSize: 7 }, message: 'AEC: invalid blockSize 7' },
  { options: { ...validOptions, rsi: 0 }, message: 'AEC: invalid rsi 0' },
  { options: validOptions, message: 'The data end early' },
])('invalid input throws "$message"', ({ options, message }) => {
  expect(() => decodeCcsdsAec(nothing, options)).toThrow(message);
});

test('a code beyond the second-extension table throws an error', () => {
  // Identifier 0000, then 1 for the second extension, then 91 zeros and a one.
  const bits = `00001${'0'.repeat(91)}1`.padEnd(104, '0');
  const bytes = Uint8Array.from(bits.match(/.{8}/g) ?? [], (octet) => Number.parseInt(octet, 2));
  expect(() => decodeCcsdsAec(bytes, { ...validOptions, flags: 0 })).toThrow(
    'AEC: second-extension overflow',
  );
});
