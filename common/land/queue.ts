/** Priority queue (a binary heap). The item with the lowest priority value comes first. */
export class PriorityQueue<Item> {
  private readonly items: Item[] = [];
  private readonly priorities: number[] = [];

  /** Priority value of the first item; `Infinity` when the queue is empty. */
  get nextPriority(): number {
    return this.priorities[0] ?? Number.POSITIVE_INFINITY;
  }

  push(item: Item, priority: number) {
    let index = this.items.length;
    while (index > 0) {
      const above = (index - 1) >> 1;
      if ((this.priorities[above] as number) <= priority) break;
      this.move(above, index);
      index = above;
    }
    this.items[index] = item;
    this.priorities[index] = priority;
  }

  pop(): Item | undefined {
    const first = this.items[0];
    const item = this.items.pop();
    const priority = this.priorities.pop();
    const { length } = this.items;
    if (item === undefined || priority === undefined || length === 0) return first;
    let index = 0;
    for (let below = 1; below < length; below = 2 * index + 1) {
      const sibling = this.priorities[below + 1];
      if (sibling !== undefined && sibling < (this.priorities[below] as number)) below++;
      if ((this.priorities[below] as number) >= priority) break;
      this.move(below, index);
      index = below;
    }
    this.items[index] = item;
    this.priorities[index] = priority;
    return first;
  }

  private move(from: number, to: number) {
    this.items[to] = this.items[from] as Item;
    this.priorities[to] = this.priorities[from] as number;
  }
}
