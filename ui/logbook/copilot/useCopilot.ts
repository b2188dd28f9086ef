import { create } from 'zustand';
import type { Finding, Judgement, Severity } from './judge';

/** What was told at a time: by the rules, or by the language model. */
export interface CopilotAdvice {
  id: string;
  timestamp: number;
  severity: Severity;
  findings: readonly Finding[];
  /** Of the language model; empty without it. */
  text: string;
  /** In the order of its calls. */
  mcpToolsUsed: readonly string[];
}

export interface CopilotStore {
  /** What the rules see now. Null without a recording, and until the first look. */
  now: Judgement | null;
  /** Of this recording, the newest first. */
  adviceHistory: readonly CopilotAdvice[];
  /** A warning was told that nobody has seen yet. */
  isUnseen: boolean;
  /** What the language model has written so far; null while it isn't asked. */
  writing: string | null;
  /** The sailor waits for it. What the program asks by itself shows no button to end it: he may be about to press. */
  isAsked: boolean;
  /** It was asked, and didn't answer. */
  hasNoModel: boolean;
  /** The instruments are connected, for the model to read. */
  mcpActive: boolean;
}

export const IDLE: CopilotStore = {
  now: null,
  adviceHistory: [],
  isUnseen: false,
  writing: null,
  isAsked: false,
  hasNoModel: false,
  mcpActive: false,
};

/** The copilot's advice. It lives as long as the recording, whatever tab is open. */
export const useCopilot = create<CopilotStore>()(() => IDLE);

export const useUnseenWarning = () => useCopilot((s) => s.isUnseen);
