const clocks = new Map<string, Intl.DateTimeFormat>();

/** Returns the cached formatter of a time zone: creating one is slow. */
function clockOf(timeZone: string): Intl.DateTimeFormat {
  const clock =
    clocks.get(timeZone) ?? new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' });
  clocks.set(timeZone, clock);
  return clock;
}

/** Offset of an IANA time zone from UTC in hours, including summer time: 5.75, -3.5. */
export function utcOffsetHours(timeZone: string, moment: Date): number {
  const name = clockOf(timeZone)
    .formatToParts(moment)
    .find(({ type }) => type === 'timeZoneName')?.value;
  const [, sign, hours, minutes] = /GMT([+-])(\d+):(\d+)/.exec(name ?? '') ?? [];
  return Number(`${sign ?? '+'}1`) * (Number(hours ?? 0) + Number(minutes ?? 0) / 60);
}
