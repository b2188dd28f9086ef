/** A priority queue: the item with the least number comes first. */
export class Queue<Item> {
  private readonly items: Item[] = [];
  private readonly numbers: number[] = [];

  /** The number of the item that comes next; `Infinity` when there is none. */
  get next(): number {
    return this.numbers[0] ?? Number.POSITIVE_INFINITY;
  }

  push(item: Item, number: number) {
    let at = this.items.length;
    while (at > 0) {
      const above = (at - 1) >> 1;
      if ((this.numbers[above] as number) <= number) break;
      this.move(above, at);
      at = above;
    }
    this.items[at] = item;
    this.numbers[at] = number;
  }

  pop(): Item | undefined {
    const first = this.items[0];
    const item = this.items.pop();
    const number = this.numbers.pop();
    const { length } = this.items;
    if (item === undefined || number === undefined || length === 0) return first;
    let at = 0;
    for (let below = 1; below < length; below = 2 * at + 1) {
      const other = this.numbers[below + 1];
      if (other !== undefined && other < (this.numbers[below] as number)) below++;
      if ((this.numbers[below] as number) >= number) break;
      this.move(below, at);
      at = below;
    }
    this.items[at] = item;
    this.numbers[at] = number;
    return first;
  }

  private move(from: number, to: number) {
    this.items[to] = this.items[from] as Item;
    this.numbers[to] = this.numbers[from] as number;
  }
}
