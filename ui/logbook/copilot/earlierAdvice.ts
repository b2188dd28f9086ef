import type { Judgement } from './judge';
import { claimsThatAllIsWell } from './modelClaims';
import type { CopilotAdvice } from './useCopilot';

/** Older words speak of another wind. */
const WORDS_MS = 30 * 60_000;

/** The language model's newest words, while they are new. */
export const presentWords = (history: readonly CopilotAdvice[], now: number): CopilotAdvice | null =>
  history.find(({ text, timestamp }) => text !== '' && Math.abs(now - timestamp) <= WORDS_MS) ?? null;

/** What was told before, without what still stands in the card. */
export const earlierAdvice = (
  history: readonly CopilotAdvice[],
  { findings: present, unknown }: Judgement,
  words: CopilotAdvice | null,
): CopilotAdvice[] =>
  history.filter((advice) => {
    if (advice.text) return advice !== words && !(unknown && claimsThatAllIsWell(advice.text));
    return !advice.findings.every(({ about }) => present.some((finding) => finding.about === about));
  });
