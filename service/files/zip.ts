import { crc32, deflateRawSync, inflateRawSync } from 'node:zlib';

export interface Entry {
  name: string;
  content: Uint8Array | string;
}

/** Flag: file names are UTF-8. */
const UTF8 = 0x0800;
const DEFLATED = 8;
/** 1 January 1980, the earliest date in a zip archive. */
const FIRST_DATE = 0x0021;

/** Creates a zip archive; office documents use the same format. */
export function zip(entries: Entry[]): Uint8Array {
  const parts: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const { name, content } of entries) {
    const raw = Buffer.from(content);
    const packed = deflateRawSync(raw);
    const path = Buffer.from(name);
    const header = Buffer.alloc(26);
    header.writeUInt16LE(20, 0);
    header.writeUInt16LE(UTF8, 2);
    header.writeUInt16LE(DEFLATED, 4);
    header.writeUInt16LE(FIRST_DATE, 8);
    header.writeUInt32LE(crc32(raw), 10);
    header.writeUInt32LE(packed.length, 14);
    header.writeUInt32LE(raw.length, 18);
    header.writeUInt16LE(path.length, 22);
    parts.push(Buffer.from('PK\u0003\u0004', 'latin1'), header, path, packed);

    const position = Buffer.alloc(14);
    position.writeUInt32LE(offset, 10);
    directory.push(Buffer.from('PK\u0001\u0002\u0014\u0000', 'latin1'), header, position, path);
    offset += 30 + path.length + packed.length;
  }
  const index = Buffer.concat(directory);
  const end = Buffer.alloc(18);
  end.writeUInt16LE(entries.length, 4);
  end.writeUInt16LE(entries.length, 6);
  end.writeUInt32LE(index.length, 8);
  end.writeUInt32LE(offset, 12);
  return new Uint8Array(Buffer.concat([...parts, index, Buffer.from('PK\u0005\u0006', 'latin1'), end]));
}

/** Limit against small archives that unpack to gigabytes. */
const MAX_UNPACKED_SIZE = 256 * 1024 * 1024;

/** Reads the files of an archive by name. Throws when it is not a zip archive. */
export function unzip(archive: Uint8Array): Map<string, Uint8Array> {
  const bytes = Buffer.from(archive.buffer, archive.byteOffset, archive.byteLength);
  const end = bytes.lastIndexOf(Buffer.from('PK\u0005\u0006', 'latin1'));
  if (end < 0) throw new Error('Not a zip archive');
  const files = new Map<string, Uint8Array>();
  let entryOffset = bytes.readUInt32LE(end + 16);
  for (let remaining = bytes.readUInt16LE(end + 10); remaining > 0; remaining -= 1) {
    const [method, packed] = [bytes.readUInt16LE(entryOffset + 10), bytes.readUInt32LE(entryOffset + 20)];
    const [name, extra, remark] = [28, 30, 32].map((offset) => bytes.readUInt16LE(entryOffset + offset)) as [
      number,
      number,
      number,
    ];
    const headerOffset = bytes.readUInt32LE(entryOffset + 42);
    const from =
      headerOffset + 30 + bytes.readUInt16LE(headerOffset + 26) + bytes.readUInt16LE(headerOffset + 28);
    const content = bytes.subarray(from, from + packed);
    files.set(
      bytes.toString('utf8', entryOffset + 46, entryOffset + 46 + name),
      method === DEFLATED ? inflateRawSync(content, { maxOutputLength: MAX_UNPACKED_SIZE }) : content,
    );
    entryOffset += 46 + name + extra + remark;
  }
  return files;
}
