import type { Judgement } from './judge';
import { carefulWords } from './modelClaims';
import type { CopilotAdvice } from './useCopilot';

/** Older words speak of another wind. */
const WORDS_MS = 30 * 60_000;

/** The language model's newest words, while they are new: what the rules have told since, it didn't know. */
export function presentWords(history: readonly CopilotAdvice[], now: number): CopilotAdvice | null {
  const newest = history.find(({ text, severity }) => text !== '' || severity !== 'info');
  return newest?.text && Math.abs(now - newest.timestamp) <= WORDS_MS ? newest : null;
}

/** What was told before, without what still stands in the card. */
export const earlierAdvice = (
  history: readonly CopilotAdvice[],
  { findings: present, nominal }: Judgement,
  words: CopilotAdvice | null,
): CopilotAdvice[] =>
  history.flatMap((advice) => {
    if (advice.text) {
      const text = advice === words ? '' : carefulWords(advice.text, nominal !== null);
      return text ? [{ ...advice, text }] : [];
    }
    const stands = advice.findings.every(({ about }) => present.some((finding) => finding.about === about));
    return stands ? [] : [advice];
  });
