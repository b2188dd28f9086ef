/** More than a boat sails in a year. */
const LONGEST_ROUTE_NM = 50_000;
/** What a boat sails in about a month. */
const BEGINNING_NM = 4000;

/**
 * The number of a route's legs that are drawn and have times, from the legs' lengths: all of them, if a boat can sail the route in a
 * year. Otherwise it is a file's collection of marks, whose line would only hide the chart: then it is the legs of the first month.
 */
export function legsToSail(legsNm: Iterable<number>): number {
  let totalNm = 0;
  let count = 0;
  let countInBeginning = 0;
  for (const nm of legsNm) {
    if (totalNm < BEGINNING_NM) countInBeginning++;
    count++;
    totalNm += nm;
    if (totalNm > LONGEST_ROUTE_NM) return countInBeginning;
  }
  return count;
}
