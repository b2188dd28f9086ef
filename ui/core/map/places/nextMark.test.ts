/*
 * Tests which mark an arrow key leads to.
 */
import { expect, test } from 'vitest';
import { nextMark } from './nextMark';

const marks = {
  current: { x: 0, y: 0 },
  near: { x: 10, y: 2 },
  far: { x: 50, y: 0 },
  above: { x: 5, y: -30 },
};

test.each([
  { key: 'ArrowRight', leads: 'to the nearest mark on the right', to: marks.near },
  { key: 'ArrowUp', leads: 'to the mark above', to: marks.above },
  { key: 'ArrowLeft', leads: 'nowhere if there is no mark on the left', to: null },
  { key: 'a', leads: 'nowhere, because it is no arrow key', to: null },
])('$key leads $leads', ({ key, to }) => {
  // The current mark is in the list too, but it is 0 pixels ahead of itself, so it is never
  // chosen. `toBe` compares identity.
  expect(nextMark(Object.values(marks), marks.current, key)).toBe(to);
});
