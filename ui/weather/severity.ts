import type { CSSProperties } from 'react';

/** The signal colour for each severity of a weather alert. */
export const SEVERITY_SIGNALS = { danger: 'danger', warning: 'warn', info: 'info' } as const;

const TOKENS = { danger: 'danger', warning: 'warn', info: 'accent' };

/** The signal colour of a severity as CSS variables. */
export function severityColours(severity: keyof typeof TOKENS): CSSProperties {
  const token = TOKENS[severity];
  const colours = { '--signal': `var(--${token})`, '--signal-tint': `var(--${token}-tint)` };
  return colours as CSSProperties;
}
