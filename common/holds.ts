type Place = readonly number[];

/**
 * Whether an area holds a place; an outline comes first, then its holes. As with neighbouring chart cells, of which only one
 * has what stands on their common edge, an area's northern and eastern edges belong to it, the others don't.
 */
export function holds(rings: readonly (readonly Place[])[], [x = 0, y = 0]: Place): boolean {
  let inside = false;
  for (const ring of rings) {
    for (let i = 1; i < ring.length; i++) {
      const [ax = 0, ay = 0] = ring[i - 1] as Place;
      const [bx = 0, by = 0] = ring[i] as Place;
      if (ay >= y !== by >= y && x <= ax + ((y - ay) / (by - ay)) * (bx - ax)) inside = !inside;
    }
  }
  return inside;
}
