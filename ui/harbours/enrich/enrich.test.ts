/*
 * Checks two pure functions that need no network: the score that decides whether a web picture
 * fits a place, and the key under which a translation is cached.
 */
import { expect, test } from 'vitest';
import { translationCacheKey } from './translation';
import { scoreWebImage } from './webSearch';

/**
 * The name differs from the kind and region, which lets the second case match both of those and
 * still be rejected.
 */
const mindelo = { name: 'Mindelo', kind: 'Marina', where: 'Cape Verde' };

test.each([
  { why: 'of the place', title: 'Marina Mindelo, Cape Verde', page: 'https://a.example', fits: true },
  { why: 'of another place', title: 'Marina in Cape Verde', page: 'https://a.example', fits: false },
  { why: 'from a shop', title: 'Mindelo propeller-repair', page: 'https://a.example', fits: false },
  {
    why: 'from a stock photo agency',
    title: 'Mindelo',
    page: 'https://www.alamy.example/mindelo',
    fits: false,
  },
])('a picture $why is accepted: $fits', ({ title, page, fits }) => {
  // Only the title and the page vary between the cases, so they alone decide the outcome.
  const image = { title, img_src: 'https://a.example/1.jpg', thumbnail_src: '', source_url: page };
  expect(scoreWebImage(image, mindelo) > 0).toBe(fits);
});

test('long texts with the same beginning have different cache keys', () => {
  // The first two texts differ only in their last character, after 201 equal ones. The third key
  // repeats the first text for another language, so three distinct keys are expected.
  const start = 'x'.repeat(200);
  const keys = [`${start} a`, `${start} b`].map((text) => translationCacheKey(text, 'fr'));
  expect(new Set([...keys, translationCacheKey(`${start} a`, 'en')]).size).toBe(3);
});
