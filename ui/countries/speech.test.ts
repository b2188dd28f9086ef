/*
 * Checks how a text is cut into chunks for reading aloud, and which voice is chosen for a
 * language.
 */
import { expect, test } from 'vitest';
import { pickSpeechVoice, splitSpeechChunks } from './speech';

test('a text is split into whole sentences, up to about 180 characters at a time', () => {
  const sentence = `${'a'.repeat(99)}.`;
  // With its space a sentence has 101 characters, and two would make 202, over the limit of 180.
  expect(splitSpeechChunks(`${sentence} ${sentence} ${sentence}`)).toEqual([sentence, sentence, sentence]);
  expect(splitSpeechChunks('Short. Also short! The rest')).toEqual(['Short. Also short! The rest']);
  expect(splitSpeechChunks(`${'b'.repeat(250)}.`)).toHaveLength(1); // a single sentence stays whole
  expect(splitSpeechChunks('## A **bold** word.')).toEqual(['A bold word.']);
  expect(splitSpeechChunks(' ')).toEqual([]);
});

test('the best voice for the language is picked, never one for another language', () => {
  const voices = [
    { lang: 'en-GB', name: 'Daniel' },
    { lang: 'fr-FR', name: 'Thomas' },
    { lang: 'fr-CA', name: 'Amélie (Premium)' },
  ];
  // "Premium" in the name outranks the French voice listed earlier.
  expect(pickSpeechVoice(voices, 'fr')?.name).toBe('Amélie (Premium)');
  expect(pickSpeechVoice(voices.slice(0, 1), 'fr')).toBeNull();
});
