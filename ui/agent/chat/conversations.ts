import * as v from 'valibot';
import { create } from 'zustand';
import { StoredMessage } from '../../core/i18n/storedMessage';
import type { ChatMessage } from '../../core/kit/createConversation';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo } from '../../core/kit/undo';
import { kvGet, kvSet } from '../../core/store/keyValueStore';
import { reportProblem } from '../../core/store/problems';
import { history as texts } from '../agentTexts';
import { useAgentChat } from './useAgentChat';

const AGENT_CONVERSATIONS_KEY = 'brivanta-agent-conversations';
const AGENT_CONVERSATIONS_MAX = 50;

const Message = v.object({
  id: v.string(),
  role: v.picklist(['user', 'assistant']),
  content: v.string(),
  found: v.fallback(
    v.optional(v.array(v.object({ section: v.string(), text: v.string(), opens: v.optional(v.string()) }))),
    undefined,
  ),
  // The program ended while the answer was being written.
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
  /** The next start goes on with it. */
  isOpen: v.fallback(v.optional(v.boolean()), undefined),
});

export interface AgentConversation extends Omit<v.InferOutput<typeof AgentConversation>, 'messages'> {
  messages: readonly ChatMessage[];
}

interface AgentConversations {
  /** The last begun first. */
  conversations: readonly AgentConversation[];
  /** Null until a new one has its first question. */
  activeId: string | null;
}

export const useAgentConversations = create<AgentConversations>()(() => ({
  conversations: [],
  activeId: null,
}));

const LONGEST_TITLE = 60;

/** The first question, cut to one line. */
export function conversationTitle(messages: readonly ChatMessage[]): string {
  const question = messages.find(({ role }) => role === 'user')?.content.trim() ?? '';
  return question.length > LONGEST_TITLE ? `${question.slice(0, LONGEST_TITLE - 3)}…` : question;
}

/** What can't be read is left out. */
async function readConversations(): Promise<AgentConversation[]> {
  const stored = await kvGet<unknown>(AGENT_CONVERSATIONS_KEY);
  return Array.isArray(stored)
    ? stored.flatMap((one) => {
        const read = v.safeParse(AgentConversation, one);
        return read.success ? [read.output as AgentConversation] : [];
      })
    : [];
}

type Change = (stored: AgentConversation[]) => AgentConversation[];
let writing: Promise<unknown> = Promise.resolve();

/** Changes what is stored, which another window may have changed since. */
function store(change: Change) {
  writing = writing.then(async () => {
    const changed = change(await readConversations()).slice(0, AGENT_CONVERSATIONS_MAX);
    if (!(await kvSet(AGENT_CONVERSATIONS_KEY, changed)))
      reportProblem({ id: AGENT_CONVERSATIONS_KEY, text: texts.notKept });
  });
}

/** In its place, or at the front. */
const withOne = (list: readonly AgentConversation[], one: AgentConversation): AgentConversation[] =>
  list.some(({ id }) => id === one.id)
    ? list.map((other) => (other.id === one.id ? one : other))
    : [one, ...list];

const askedAt = ({ id }: ChatMessage) => Number(id.slice('u-'.length));

/** Two windows can go on with one conversation: what was said in the other one stays in it. */
function withTheirs(own: AgentConversation, stored: readonly AgentConversation[]): AgentConversation {
  const ids = new Set(own.messages.map(({ id }) => id));
  const there = stored.find(({ id }) => id === own.id)?.messages ?? [];
  const theirs = there.filter(({ id }) => !ids.has(id));
  if (theirs.length === 0) return own;
  return { ...own, messages: [...theirs, ...own.messages].sort((a, b) => askedAt(a) - askedAt(b)) };
}

const WRITE_PAUSE_MS = 1000;
let unwritten: ReturnType<typeof setTimeout> | undefined;

function writeActive() {
  clearTimeout(unwritten);
  unwritten = undefined;
  const { conversations, activeId } = useAgentConversations.getState();
  const active = conversations.find(({ id }) => id === activeId);
  store((stored) => {
    const closed = stored.map((one) => (one.id === activeId ? one : { ...one, isOpen: false }));
    return active ? withOne(closed, { ...withTheirs(active, stored), isOpen: true }) : closed;
  });
}

/** Takes over the chat's messages: from the question on, and as the answer grows. */
function saveMessages(messages: readonly ChatMessage[]) {
  const { conversations, activeId } = useAgentConversations.getState();
  const now = Date.now();
  const known = conversations.find(({ id }) => id === activeId);
  if (known?.messages === messages) return writeActive(); // it was only opened
  const time = new Date(now).toISOString();
  const saved: AgentConversation = {
    id: known?.id ?? `conv-${now}`,
    title: conversationTitle(messages),
    messages,
    createdAt: known?.createdAt ?? time,
    updatedAt: time,
  };
  useAgentConversations.setState({ conversations: withOne(conversations, saved), activeId: saved.id });
  const isGrowing = messages.at(-1)?.state === 'answering' && messages.length === known?.messages.length;
  if (!isGrowing) writeActive();
  else unwritten ??= setTimeout(writeActive, WRITE_PAUSE_MS);
}

/** An answer that is being written ends; what came of it stays in its conversation. */
export function startNewConversation() {
  useAgentChat.getState().stop();
  useAgentChat.getState().clear();
}

export function selectConversation(id: string) {
  const chosen = useAgentConversations.getState().conversations.find((one) => one.id === id);
  if (!chosen) return;
  useAgentChat.getState().stop();
  useAgentConversations.setState({ activeId: id });
  useAgentChat.setState({ messages: chosen.messages });
}

export function deleteConversation(id: string) {
  const { conversations, activeId } = useAgentConversations.getState();
  const deleted = conversations.find((one) => one.id === id);
  if (!deleted) return;
  if (activeId === id) startNewConversation();
  const without: Change = (list) => list.filter((one) => one.id !== id);
  useAgentConversations.setState({ conversations: without([...conversations]) });
  store(without);
  offerUndo({ text: texts.deleted, values: { title: deleted.title } }, () => {
    const back: Change = (list) =>
      withOne(list, { ...deleted, isOpen: false }).sort((a, b) => (a.createdAt < b.createdAt ? 1 : -1));
    useAgentConversations.setState(({ conversations }) => ({ conversations: back([...conversations]) }));
    store(back);
  });
}

let opened: Promise<void> | undefined;

/** Follows the chat from now on, and goes on with the conversation that was open at the last end of the program. */
export function openConversations(): Promise<void> {
  opened ??= (async () => {
    onChangeOf(useAgentChat, ({ messages }, before) => {
      if (messages === before.messages) return;
      if (messages.length > 0) saveMessages(messages);
      else if (useAgentConversations.getState().activeId !== null) {
        useAgentConversations.setState({ activeId: null });
        writeActive();
      }
    });
    const stored = await readConversations();
    useAgentConversations.setState(({ conversations }) => ({
      conversations: [
        ...conversations,
        ...stored.filter(({ id }) => !conversations.some((one) => one.id === id)),
      ],
    }));
    const open = stored.find(({ isOpen }) => isOpen);
    if (open && useAgentChat.getState().messages.length === 0) selectConversation(open.id);
  })();
  return opened;
}
