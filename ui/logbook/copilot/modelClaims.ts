/** Whether a language model calls conditions good. No sentence of its may do so while nobody measures them. */
export const claimsThatAllIsWell = (text: string): boolean =>
  /\bnominal|\bnormale?s?\b|\ball (is )?(well|clear|good)\b|\bno (concerns?|danger|risk)|\btout va bien\b|\baucun (danger|risque)/i.test(
    text,
  );
