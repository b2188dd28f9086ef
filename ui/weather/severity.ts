import type { CSSProperties } from 'react';

/** For each severity of a weather alert the `Signal` of `ui/core/kit/signals.tsx`, which has a colour and an icon. */
export const SEVERITY_SIGNALS = { danger: 'danger', warning: 'warn', info: 'info' } as const;

const TOKENS = { danger: 'danger', warning: 'warn', info: 'accent' };

/** The signal colour of a severity as CSS variables. */
export function severityColours(severity: keyof typeof TOKENS): CSSProperties {
  const token = TOKENS[severity];
  const colours = { '--signal': `var(--${token})`, '--signal-tint': `var(--${token}-tint)` };
  return colours as CSSProperties;
}
