/** Hebrew, Arabic and their like. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/**
 * Names a way by its ends: "Brest → Camaret". Between names that are written from right to left the arrow needs marks (U+200E), or
 * they would be shown in the wrong order.
 */
export function fromTo(from: string, to: string): string {
  const arrow = RIGHT_TO_LEFT.test(from) || RIGHT_TO_LEFT.test(to) ? '\u200e→\u200e' : '→';
  return `${from} ${arrow} ${to}`;
}
