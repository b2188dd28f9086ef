/** Checksum of an NMEA 0183 sentence: XOR of all characters between "$" and "*", as two hexadecimal digits. */
export function nmeaChecksum(body: string): string {
  let sum = 0;
  for (const character of body) sum ^= character.codePointAt(0) ?? 0;
  return sum.toString(16).toUpperCase().padStart(2, '0');
}

export const wrapNmeaSentence = (body: string) => `$${body}*${nmeaChecksum(body)}`;

/** Whether a text is one complete NMEA 0183 sentence without its line end: printable, with the right checksum. */
export function isNmeaSentence(text: string): boolean {
  const [, body, checksum] = /^\$([ -#%-)+-~]+)\*([0-9A-F]{2})$/i.exec(text) ?? [];
  return body !== undefined && nmeaChecksum(body) === checksum?.toUpperCase();
}
