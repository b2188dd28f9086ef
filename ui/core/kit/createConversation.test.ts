/*
 * Runs conversations against scripted async generators in place of a language model and checks the
 * messages left in the store. The first test stops a reply between two steps; the second takes one
 * conversation through success, failure, stop and clear, so the history sent with a question
 * depends on the ones before it.
 */
import { expect, test } from 'vitest';
import { createConversation, type ReplyStream } from './createConversation';

const passage = { section: 'Stars', text: 'Polaris stands in the north.' };

test('a stopped reply runs none of its later steps', async () => {
  const steps: string[] = [];
  const conversation = createConversation(async function* () {
    for (const step of ['search', 'ask']) {
      steps.push(step);
      await Promise.resolve(); // ignores the signal
      yield step;
    }
  });
  const asking = conversation.getState().ask('where?');
  // `ask` has already run synchronously to the generator's first await, so 'search' is recorded.
  // The abort then makes `ask` leave its loop at the first piece, which ends the generator before
  // 'ask'.
  conversation.getState().stop();
  await asking;
  expect(steps).toEqual(['search']);
  expect(conversation.getState().messages.at(-1)).toMatchObject({ content: '', state: 'stopped' });
});

test('the text passages found for a question stay after a failure, and an unfinished reply stays after a stop', async () => {
  const sent: string[] = [];
  const streamReply: ReplyStream = async function* ({ text, messages, signal, showFound }) {
    sent.push(messages.map(({ content }) => content).join(' | '));
    showFound([passage]);
    if (text === 'fail') throw new Error('API error 500');
    if (text === 'offline') throw new TypeError('Failed to fetch');
    yield 'Look ';
    if (text === 'stop') await new Promise((resolve) => signal.addEventListener('abort', resolve));
    yield 'north [1]';
  };
  const conversation = createConversation(streamReply);
  const { ask, stop, clear } = conversation.getState();
  const last = () => conversation.getState().messages.at(-1);

  // Blank text is trimmed to nothing and returns before `streamReply` is called, so `sent` gets no
  // entry.
  await ask('  ');
  await ask('where?');
  expect(last()).toMatchObject({ content: 'Look north [1]', found: [passage], state: undefined });
  await ask('fail');
  expect(last()).toMatchObject({ state: 'failed', reason: 'API error 500', found: [passage] });
  await ask('offline');
  expect(last()).toMatchObject({ state: 'failed', reason: undefined, found: [passage] });

  const stopped = ask('stop');
  // Ignored, because the last message is still answering.
  await ask('too early');
  // Pieces reach the store through a 100 ms timer, so the partial text has to be polled for.
  await expect.poll(last).toMatchObject({ content: 'Look ' });
  stop();
  await stopped;
  expect(last()).toMatchObject({ content: 'Look ', state: 'stopped' });
  // The history that is sent leaves out questions without a reply.
  expect(sent).toEqual([
    'where?',
    'where? | Look north [1] | fail',
    'where? | Look north [1] | offline',
    'where? | Look north [1] | stop',
  ]);

  const cleared = ask('stop');
  await expect.poll(last).toMatchObject({ content: 'Look ' });
  clear();
  await cleared;
  expect(conversation.getState().messages).toEqual([]);
});
