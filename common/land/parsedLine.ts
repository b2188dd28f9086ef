import type { LatLng } from '../sphere';

/** Parses positions such as "37.951 22.954, 37.913 23.012". */
export const parsedLine = (line: string): LatLng[] =>
  line.split(', ').map((position) => {
    const [lat, lng] = position.split(' ').map(Number) as [number, number];
    return { lat, lng };
  });
