import { removeUnfoundedClaims } from './removeUnfoundedClaims';
import type { Judgement } from './ruleBasedAdvice';
import type { CopilotAdvice } from './useCopilot';

/** Maximum age of the language model's advice. Older advice may no longer fit the conditions. */
const MODEL_ADVICE_MS = 30 * 60_000;

/**
 * Returns the language model's latest advice. Null if it is old, or if the copilot's rules have reported a caution or
 * warning since.
 */
export function currentModelAdvice(history: readonly CopilotAdvice[], now: number): CopilotAdvice | null {
  const newest = history.find(({ text, severity }) => text !== '' || severity !== 'info');
  return newest?.text && Math.abs(now - newest.timestamp) <= MODEL_ADVICE_MS ? newest : null;
}

/** Returns the list of earlier advice, without the advice that the card still shows above it. */
export const earlierAdvice = (
  history: readonly CopilotAdvice[],
  { findings: currentFindings, nominal }: Judgement,
  modelAdvice: CopilotAdvice | null,
): CopilotAdvice[] =>
  history.flatMap((advice) => {
    if (advice.text) {
      const text = advice === modelAdvice ? '' : removeUnfoundedClaims(advice.text, nominal !== null);
      return text ? [{ ...advice, text }] : [];
    }
    const isStillShown = advice.findings.every(({ about }) =>
      currentFindings.some((finding) => finding.about === about),
    );
    return isStillShown ? [] : [advice];
  });
