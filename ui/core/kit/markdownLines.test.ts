/*
 * Checks the markdown parser in its two steps, first whole lines and then the pieces within a
 * line, and the signal of a verdict word.
 */
import { expect, test } from 'vitest';
import { inlinePieces, markdownLines, verdictSignal } from './markdownLines';

// A mark counts only with whitespace after it, so "1.5 m" and "-Sail" stay plain.
test.each([
  ['1. Sail', { kind: 'numbered', number: '1.', text: 'Sail' }],
  ['1.5 m of swell', { kind: 'plain', text: '1.5 m of swell' }],
  ['- Sail', { kind: 'bullet', text: 'Sail' }],
  ['-Sail', { kind: 'plain', text: '-Sail' }],
  ['**GO** now', { kind: 'plain', text: '**GO** now' }],
  ['### Wind', { kind: 'small', text: 'Wind' }],
  ['#### Wind', { kind: 'plain', text: '#### Wind' }],
  ['M\\u00e9t\\u00E9o', { kind: 'plain', text: 'Météo' }],
  ['   ', { kind: 'space' }],
])('the line %j is parsed', (text, line) => expect(markdownLines(text)).toEqual([line]));

test('a code fence is removed, but not the lines inside it', () => {
  expect(markdownLines('```brvroute\n{}\n```')).toEqual([{ kind: 'plain', text: '{}' }]);
});

// Code before a bold piece keeps its backquotes, and "****" has nothing between its marks to make
// bold.
test.each([
  ['**GO** with `reef`', 'strong:GO|plain: with |code:reef'],
  ['`reef` and **wait**', 'plain:`reef` and |strong:wait'],
  ['**not closed <b>', 'plain:**not closed <b>'],
  ['****', 'plain:****'],
])('the bold, code and plain pieces of %j', (text, pieces) => {
  const written = inlinePieces(text).map((piece) => `${piece.kind}:${piece.text}`);
  expect(written.join('|')).toBe(pieces);
});

test('a verdict is recognised in capital and small letters', () => {
  expect(['GO', 'prudence', 'Wait', 'wind'].map(verdictSignal)).toEqual(['good', 'warn', 'danger', null]);
});

test('a very long line is split without a stack overflow', () => {
  // Each of the 20,000 repeats gives a bold piece and the space after it as a plain piece, hence
  // 40,000.
  expect(inlinePieces('**a** '.repeat(20_000))).toHaveLength(40_000);
});
