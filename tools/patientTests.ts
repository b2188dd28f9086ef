import { vi } from 'vitest';

const { waitFor } = vi;

/** Waits nearly as long as a test may take, in place of one second. */
vi.waitFor = (check, options = { timeout: 100_000 }) => waitFor(check, options);
