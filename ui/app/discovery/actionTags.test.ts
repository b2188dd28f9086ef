/*
 * Feeds replies in pieces to `ActionTagParser`, as a stream would deliver them, and compares the
 * joined text and the collected actions. A second test covers the clean-up of the text by
 * `withoutTagLines`.
 */
import { expect, test } from 'vitest';
import { ActionTagParser, withoutTagLines } from './actionTags';

/**
 * 211 characters with the bracket, above the parser's limit of 200, so the parser gives it out as
 * text at once instead of holding it back.
 */
const long = `[${'x'.repeat(210)}`;

test.each([
  {
    why: 'tags that are split between pieces',
    pieces: ['Here.\n[TA', 'B:ro', 'ute]\n[TAB:nonsense]\n[FLY:95,0]\nDone.'],
    displayText: 'Here.\n\n\n\nDone.',
    actions: ['TAB route', 'TAB nonsense', 'FLY 95,0'],
  },
  {
    why: 'a tag inside a sentence',
    pieces: ['Press [HIGHLIGHT:tour-tab-route]here.'],
    displayText: 'Press here.',
    actions: ['HIGHLIGHT tour-tab-route'],
  },
  {
    why: 'other brackets',
    pieces: ['[NOTE:keep] [see below] [Tab:route]', ' [1'],
    displayText: ' [see below] [Tab:route] [1',
    actions: [],
  },
  {
    why: 'a bracket that never closes',
    pieces: [long, ' TAB:route]'],
    displayText: `${long} TAB:route]`,
    actions: [],
  },
  {
    why: 'a reply that breaks off inside a tag',
    pieces: ['Here. ', '[OVERLAY:show'],
    displayText: 'Here. ',
    actions: [],
  },
])('the parser handles $why', ({ pieces, displayText, actions }) => {
  const parser = new ActionTagParser();
  // `flush` comes last, because text after an open bracket, such as " [1", stays in the buffer
  // until then.
  const parts = [...pieces.map((piece) => parser.feed(piece)), parser.flush()];
  expect(parts.map(({ displayText }) => displayText).join('')).toBe(displayText);
  expect(parts.flatMap((part) => part.actions).map(({ type, param }) => `${type} ${param}`)).toEqual(actions);
});

test('the empty lines and list marks that removed tags leave behind are removed too', () => {
  expect(withoutTagLines('One.\n- \n\n``\n\nTwo.\n\n\n1. \n')).toBe('One.\n\nTwo.\n\n');
});
