import type { CSSProperties } from 'react';

/** Dangers and warnings look as they do everywhere. */
export const SEVERITY_SIGNALS = { danger: 'danger', warning: 'warn', info: 'info' } as const;

const TOKENS = { danger: 'danger', warning: 'warn', info: 'accent' };

export function severityColours(severity: keyof typeof TOKENS): CSSProperties {
  const token = TOKENS[severity];
  const colours = { '--signal': `var(--${token})`, '--signal-tint': `var(--${token}-tint)` };
  return colours as CSSProperties;
}
