import { expect, test } from 'vitest';
import { openPageForEachTest } from '../../../tools/standins/testPage';

const standins = openPageForEachTest();

test('a question of the sailor interrupts an automatic text, which is written again afterwards', async () => {
  const { useAiTexts, writeAiText } = await import('./aiWriting');
  // `first` has two replies: a partial one for the interrupted attempt and a whole one for its
  // repetition.
  standins().setFaults({
    languageModel: {
      says: [
        { to: 'first', text: 'First, ', end: 'silent' },
        { to: 'asked', text: 'Asked.' },
        { to: 'first', text: 'First, whole.' },
        { to: 'second', text: 'Second.' },
      ],
    },
  });
  const completeTexts: string[] = [];
  const write = (id: string, isAutomatic: boolean) =>
    writeAiText(
      id,
      { systemPrompt: id, messages: [] },
      { isAutomatic, onWritten: (text) => completeTexts.push(text) },
    );
  write('first', true);
  write('second', true);
  // The question must come while `first` is partly written, or there would be no started text to
  // interrupt.
  await expect.poll(() => useAiTexts.getState().first?.text).toBe('First, ');
  write('asked', false);
  // The interrupted text comes last, because it is queued again behind the others.
  await expect.poll(() => completeTexts).toEqual(['Asked.', 'Second.', 'First, whole.']);
});
