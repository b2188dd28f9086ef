import { expect, test } from 'vitest';
import { nextMark } from './nextMark';

const marks = {
  current: { x: 0, y: 0 },
  near: { x: 10, y: 2 },
  far: { x: 50, y: 0 },
  above: { x: 5, y: -30 },
};

test.each([
  { key: 'ArrowRight', to: marks.near },
  { key: 'ArrowUp', to: marks.above },
  { key: 'ArrowLeft', to: null },
  { key: 'a', to: null },
])('$key leads to the nearest mark on its side', ({ key, to }) => {
  expect(nextMark(Object.values(marks), marks.current, key)).toBe(to);
});
