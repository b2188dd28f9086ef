/**
 * Returns the item with the highest value, or the first of several with the same. Items without a value don't count. Null
 * if none has one.
 */
export function maxBy<T>(items: readonly T[], amountOf: (item: T) => number | null | undefined): T | null {
  let max: T | null = null;
  let maxAmount = Number.NEGATIVE_INFINITY;
  for (const item of items) {
    const amount = amountOf(item);
    if (amount == null || amount <= maxAmount) continue;
    max = item;
    maxAmount = amount;
  }
  return max;
}
