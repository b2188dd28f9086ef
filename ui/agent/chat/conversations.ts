import * as v from 'valibot';
import { create } from 'zustand';
import { serialQueue } from '../../../common/serialQueue';
import { StoredMessage } from '../../core/i18n/storedMessage';
import type { ChatMessage } from '../../core/kit/createConversation';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo } from '../../core/kit/undo';
import { loadOnce } from '../../core/loadOnce';
import { changeLogs, changesBetween, readableRecords, readLogs } from '../../core/store/logStore';
import { history as texts } from '../agentTexts';
import { moveOldRecords } from '../moveOldRecords';
import { useAgentChat } from './useAgentChat';

const AGENT_CONVERSATIONS_MAX = 50;

const Message = v.object({
  id: v.string(),
  role: v.picklist(['user', 'assistant']),
  content: v.string(),
  found: v.fallback(
    v.optional(v.array(v.object({ section: v.string(), text: v.string(), opens: v.optional(v.string()) }))),
    undefined,
  ),
  // "answering" is stored if the program ended while an answer was being written.
  state: v.fallback(
    v.optional(v.pipe(v.picklist(['stopped', 'failed', 'answering']), v.transform(stateAfterStart))),
    undefined,
  ),
  reason: v.fallback(v.optional(StoredMessage), undefined),
});

function stateAfterStart(state: 'stopped' | 'failed' | 'answering') {
  return state === 'answering' ? ('stopped' as const) : state;
}

const AgentConversation = v.object({
  /** "conv-1766582400000" */
  id: v.string(),
  title: v.string(),
  messages: v.array(Message),
  /** ISO 8601. */
  createdAt: v.string(),
  updatedAt: v.string(),
  /** Whether it is reopened at the next start. */
  isOpen: v.fallback(v.optional(v.boolean()), undefined),
});

export interface AgentConversation extends Omit<v.InferOutput<typeof AgentConversation>, 'messages'> {
  messages: readonly ChatMessage[];
}

interface AgentConversations {
  /** Newest first. */
  conversations: readonly AgentConversation[];
  /** Id of the conversation in the chat; null while that is empty. */
  activeId: string | null;
}

export const useAgentConversations = create<AgentConversations>()(() => ({
  conversations: [],
  activeId: null,
}));

const MAX_TITLE_CHARS = 60;

/** Returns the first question, shortened. */
export function conversationTitle(messages: readonly ChatMessage[]): string {
  const question = messages.find(({ role }) => role === 'user')?.content.trim() ?? '';
  return question.length > MAX_TITLE_CHARS ? `${question.slice(0, MAX_TITLE_CHARS - 3)}…` : question;
}

/** Returns the stored conversations, the newest first; none if they can't be read. Drops those that don't match the schema. */
async function readStored(): Promise<AgentConversation[]> {
  const [records] = await readLogs('conversations').catch(() => [[]]);
  return readableRecords<AgentConversation>(AgentConversation, records).sort(newestFirst);
}

const newestFirst = (a: AgentConversation, b: AgentConversation) => (a.createdAt < b.createdAt ? 1 : -1);

type Change = (stored: AgentConversation[]) => AgentConversation[];

const inOrder = serialQueue('brivanta-conversations');

/** Applies a change to the stored conversations. Between reading and writing them no other window changes them. */
const updateStored = (change: Change) =>
  inOrder(async () => {
    const stored = await readStored();
    const changed = change(stored).slice(0, AGENT_CONVERSATIONS_MAX);
    await changeLogs(changesBetween('conversations', stored, changed));
  });

/** Returns the list with a conversation replaced, or added at the front. */
const withConversation = (
  list: readonly AgentConversation[],
  conversation: AgentConversation,
): AgentConversation[] =>
  list.some(({ id }) => id === conversation.id)
    ? list.map((listed) => (listed.id === conversation.id ? conversation : listed))
    : [conversation, ...list];

/** The time in a message's id: "u-1766582400000" for a question, "a-1766582400000" for its answer. */
const messageTimeMs = ({ id }: ChatMessage) => Number(id.slice('u-'.length));

/** Messages of earlier sessions and other windows. The window that wrote them may still be completing the last one. */
const readMessages = new WeakSet<ChatMessage>();

/** Adds what other windows have written in the same conversation: each message is stored as its own window has it. */
function mergeMessages(
  conversation: AgentConversation,
  stored: readonly AgentConversation[],
): AgentConversation {
  const { id, messages } = conversation;
  const storedMessages = stored.find((storedConversation) => storedConversation.id === id)?.messages ?? [];
  const ownMessages = messages.filter((message) => !readMessages.has(message));
  const latest = new Map(
    [...messages, ...storedMessages, ...ownMessages].map((message) => [message.id, message]),
  );
  return {
    ...conversation,
    messages: [...latest.values()].sort((a, b) => messageTimeMs(a) - messageTimeMs(b)),
  };
}

const WRITE_INTERVAL_MS = 1000;
/** Throttles the writing of a growing answer. A singleton, because there is only one chat. */
let writeTimer: ReturnType<typeof setTimeout> | undefined;

/** Stores the active conversation and marks it as the open one. */
function writeActive() {
  clearTimeout(writeTimer);
  writeTimer = undefined;
  const { conversations, activeId } = useAgentConversations.getState();
  const active = conversations.find(({ id }) => id === activeId);
  void updateStored((stored) => {
    const closed = stored.map((conversation) =>
      conversation.id !== activeId && conversation.isOpen ? { ...conversation, isOpen: false } : conversation,
    );
    return active ? withConversation(closed, { ...mergeMessages(active, stored), isOpen: true }) : closed;
  });
}

/** Saves the chat's messages in the active conversation. The first question creates one. */
function saveMessages(messages: readonly ChatMessage[]) {
  const { conversations, activeId } = useAgentConversations.getState();
  const now = Date.now();
  const previous = conversations.find(({ id }) => id === activeId);
  if (previous?.messages === messages) return writeActive(); // the conversation was only opened
  const time = new Date(now).toISOString();
  const saved: AgentConversation = {
    id: previous?.id ?? `conv-${now}`,
    title: conversationTitle(messages),
    messages,
    createdAt: previous?.createdAt ?? time,
    updatedAt: time,
  };
  useAgentConversations.setState({
    conversations: withConversation(conversations, saved),
    activeId: saved.id,
  });
  const isGrowing = messages.at(-1)?.state === 'answering' && messages.length === previous?.messages.length;
  if (!isGrowing) writeActive();
  else writeTimer ??= setTimeout(writeActive, WRITE_INTERVAL_MS);
}

/** Empties the chat. An answer in progress is stopped; its text so far stays in the saved conversation. */
export function startNewConversation() {
  useAgentChat.getState().stop();
  useAgentChat.getState().clear();
}

/** Opens a saved conversation in the chat. */
export function selectConversation(id: string) {
  const conversation = useAgentConversations
    .getState()
    .conversations.find((conversation) => conversation.id === id);
  if (!conversation) return;
  useAgentChat.getState().stop();
  useAgentConversations.setState({ activeId: id });
  useAgentChat.setState({ messages: conversation.messages });
}

/** Deletes a conversation and offers undo. */
export function deleteConversation(id: string) {
  const { conversations, activeId } = useAgentConversations.getState();
  const deleted = conversations.find((conversation) => conversation.id === id);
  if (!deleted) return;
  const applyChange = (update: Change) => {
    useAgentConversations.setState((state) => ({ conversations: update([...state.conversations]) }));
    void updateStored(update);
  };
  if (activeId === id) startNewConversation();
  applyChange((list) => list.filter((conversation) => conversation.id !== id));
  offerUndo({ text: texts.deleted, values: { title: deleted.title } }, () =>
    applyChange((list) => withConversation(list, { ...deleted, isOpen: false }).sort(newestFirst)),
  );
}

/**
 * Subscribes to the chat to save its messages, and reopens the conversation that was open when the last session ended.
 */
export const openConversations = loadOnce(async () => {
  onChangeOf(useAgentChat, ({ messages }, previous) => {
    if (messages === previous.messages) return;
    if (messages.length > 0) saveMessages(messages);
    else if (useAgentConversations.getState().activeId !== null) {
      useAgentConversations.setState({ activeId: null });
      writeActive();
    }
  });
  await moveOldRecords();
  const stored = await readStored();
  for (const message of stored.flatMap(({ messages }) => messages)) readMessages.add(message);
  useAgentConversations.setState(({ conversations }) => {
    const ids = new Set(conversations.map(({ id }) => id));
    return { conversations: [...conversations, ...stored.filter(({ id }) => !ids.has(id))] };
  });
  const openConversation = stored.find(({ isOpen }) => isOpen);
  if (openConversation && useAgentChat.getState().messages.length === 0)
    selectConversation(openConversation.id);
});
