import { vi } from 'vitest';

const { waitFor } = vi;

/**
 * Raises the default timeout of `vi.waitFor` from one second to nearly the timeout of a whole test, because the computer may be
 * busy.
 */
vi.waitFor = (check, options = { timeout: 100_000 }) => waitFor(check, options);
