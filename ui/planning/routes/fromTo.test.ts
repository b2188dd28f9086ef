import { expect, test } from 'vitest';
import { fromTo } from './fromTo';

test.each([
  ['Brest', 'Camaret', 'Brest → Camaret'],
  ['עכו', 'חיפה', 'עכו \u200e→\u200e חיפה'],
  ['Limassol', 'طرابلس', 'Limassol \u200e→\u200e طرابلس'],
])('from %s to %s', (from, to, name) => expect(fromTo(from, to)).toBe(name));
