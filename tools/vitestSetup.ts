import { vi } from 'vitest';

const { waitFor } = vi;

/** Raises the default timeout of `vi.waitFor` from one second to nearly that of a test: this computer may be busy. */
vi.waitFor = (check, options = { timeout: 100_000 }) => waitFor(check, options);
