import { create } from 'zustand';
import type { Finding, Judgement, Severity } from './ruleBasedAdvice';

/** A piece of advice: findings of the built-in rules, or a text by the language model. */
export interface CopilotAdvice {
  id: string;
  timestamp: number;
  severity: Severity;
  findings: readonly Finding[];
  /** The language model's text; empty for findings of the rules. */
  text: string;
  /** Names of the tools that the model called, in order. */
  mcpToolsUsed: readonly string[];
}

export interface CopilotStore {
  /** The rules' current result. Null without a recording and until the first check. */
  judgement: Judgement | null;
  /** The advice of this recording, newest first. */
  adviceHistory: readonly CopilotAdvice[];
  /** Whether there is a warning that the sailor hasn't seen yet. */
  isUnseen: boolean;
  /** The text that the language model is writing; null if it isn't. */
  unfinishedText: string | null;
  /**
   * Whether the sailor has asked for the running analysis. Only then does the "Analyze" button become "Stop". During an
   * automatic analysis the sailor may be about to press "Analyze", and must not stop it by that.
   */
  isAsked: boolean;
  /** Whether the language model failed when the sailor last asked for an analysis. */
  hasNoModel: boolean;
  /** Whether instruments are connected that the model can read. */
  mcpActive: boolean;
}

export const IDLE: CopilotStore = {
  judgement: null,
  adviceHistory: [],
  isUnseen: false,
  unfinishedText: null,
  isAsked: false,
  hasNoModel: false,
  mcpActive: false,
};

/** The copilot's state. It lasts as long as the recording. */
export const useCopilot = create<CopilotStore>()(() => IDLE);

/** Whether the logbook's tab shows an alarm. */
export const useUnseenWarning = () => useCopilot((s) => s.isUnseen);
