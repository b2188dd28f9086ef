const CLAIMS = [
  /\bnominal/i,
  /\bconditions?\b[^.!?\n]{0,40}\b(normale?s?|good|bonnes|favou?rables?|stables?|safe|calme?s?)\b/i,
  /\ball (is |systems )?(well|clear|good|normal)\b/i,
  /\btout (va bien|est normal)\b/i,
  /\b(no|aucun) (concerns?|danger)\b/i,
];

/** Whether a language model calls conditions good. No sentence of its may do so while nobody measures them. */
export const claimsThatAllIsWell = (text: string): boolean => CLAIMS.some((claim) => claim.test(text));
