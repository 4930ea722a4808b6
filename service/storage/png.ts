import { crc32, deflateSync } from 'node:zlib';

export type Colour = readonly [red: number, green: number, blue: number];

function chunk(name: string, content: Uint8Array): Buffer {
  const typeAndContent = Buffer.concat([Buffer.from(name, 'latin1'), content]);
  const chunkBytes = Buffer.alloc(typeAndContent.length + 8);
  chunkBytes.writeUInt32BE(content.length, 0);
  typeAndContent.copy(chunkBytes, 4);
  chunkBytes.writeUInt32BE(crc32(typeAndContent), typeAndContent.length + 4);
  return chunkBytes;
}

/** A square PNG; the function returns the colour of each pixel. */
export function png(size: number, colour: (x: number, y: number) => Colour): Uint8Array {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(size, 0);
  header.writeUInt32BE(size, 4);
  header.set([8, 2], 8); // 8 bits per channel, RGB
  const row = 1 + size * 3;
  const pixels = Buffer.alloc(row * size);
  for (let y = 0; y < size; y += 1) {
    for (let x = 0; x < size; x += 1) {
      const [red, green, blue] = colour(x, y);
      const at = y * row + 1 + x * 3;
      pixels[at] = red;
      pixels[at + 1] = green;
      pixels[at + 2] = blue;
    }
  }
  return new Uint8Array(
    Buffer.concat([
      Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
      chunk('IHDR', header),
      chunk('IDAT', deflateSync(pixels)),
      chunk('IEND', new Uint8Array()),
    ]),
  );
}
