import { randomUuid } from '../../common/randomUuid';

/**
 * Returns an id such as "log-1781258400000-3f2a9c1b". Ids with the same prefix sort by time. The random part keeps those of
 * the same millisecond apart.
 */
export const newId = (prefix: string, now: number) => `${prefix}-${now}-${randomUuid().slice(0, 8)}`;
