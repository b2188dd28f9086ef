/*
 * Writes each file as a local record, collects a matching directory entry, and appends the
 * directory and the end record. Offsets passed to the write calls count from after the four-byte
 * signature.
 */
import { crc32, deflateRawSync } from 'node:zlib';

/** Packs files, given by path, into a ZIP archive. Deterministic: the same files give the same bytes. */
export function zipOf(files: Readonly<Record<string, Uint8Array>>): Buffer {
  const parts: Buffer[] = [];
  const index: Buffer[] = [];
  let offset = 0;
  for (const [path, data] of Object.entries(files)) {
    const name = Buffer.from(path);
    const compressed = deflateRawSync(data);
    // These 26 bytes are the same in the local record and the directory entry. The time fields
    // stay zero, which keeps the output deterministic.
    const header = Buffer.alloc(26);
    header.writeUInt16LE(20, 0); // needs version 2.0
    header.writeUInt16LE(8, 4); // deflated
    header.writeUInt32LE(crc32(data), 10);
    header.writeUInt32LE(compressed.length, 14);
    header.writeUInt32LE(data.length, 18);
    header.writeUInt16LE(name.length, 22);
    const headerOffset = Buffer.alloc(14);
    headerOffset.writeUInt32LE(offset, 10);
    parts.push(Buffer.from('PK\x03\x04'), header, name, compressed);
    index.push(Buffer.from('PK\x01\x02\x14\x00'), header, headerOffset, name);
    // A 5-byte name with 10 compressed bytes advances this by 4 + 26 + 5 + 10 = 45.
    offset += 4 + header.length + name.length + compressed.length;
  }
  const directory = Buffer.concat(index);
  const end = Buffer.alloc(18);
  const count = Object.keys(files).length;
  // More than 65,535 files make this write throw.
  end.writeUInt16LE(count, 4);
  end.writeUInt16LE(count, 6);
  end.writeUInt32LE(directory.length, 8);
  end.writeUInt32LE(offset, 12);
  return Buffer.concat([...parts, directory, Buffer.from('PK\x05\x06'), end]);
}
