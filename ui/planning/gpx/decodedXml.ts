/**
 * Decodes an XML file by its byte order mark or its declared encoding. The declaration can be wrong: some programs
 * declare UTF-16 and write UTF-8, and older plotters declare UTF-8 and write Latin-1.
 */
export function decodedXml(bytes: Uint8Array): string {
  const [first, second] = bytes;
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes);
  const header = new TextDecoder('latin1').decode(bytes.subarray(0, 200));
  const declared = /^\s*<\?xml[^>]*encoding=["']([\w-]+)["']/.exec(header)?.[1] ?? 'utf-8';
  const encodings = /^utf-?16/i.test(declared) ? ['utf-8'] : [declared, 'utf-8'];
  for (const encoding of encodings) {
    try {
      return new TextDecoder(encoding, { fatal: true }).decode(bytes);
    } catch {
      // The encoding is unknown or doesn't fit: try the next.
    }
  }
  return new TextDecoder('windows-1252').decode(bytes);
}
