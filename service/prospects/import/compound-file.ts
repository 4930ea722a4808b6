/**
 * Reads the container of Microsoft Office files before 2007 (MS-CFB): a small file system in sectors. Its allocation table
 * (FAT) has the following sector for each sector of a stream.
 */

/** Positions in the header. */
const HEADER = {
  sectorSizeBits: 30,
  directoryStart: 48,
  smallStreamLimit: 56,
  smallFatStart: 60,
  furtherFatList: 68,
  fatList: 76,
  end: 512,
};
/** Positions in a directory entry. The name is at its start. */
const ENTRY = { firstSector: 116, size: 120 };
const SMALL_SECTOR = 64;

const numbersIn = (content: Buffer): number[] =>
  Array.from({ length: content.length >> 2 }, (_, index) => content.readInt32LE(index * 4));

/** Joins a chain of sectors. */
function joinSectors(fat: readonly number[], first: number, read: (sector: number) => Buffer): Buffer {
  const sectors: Buffer[] = [];
  for (let sector = first; sector >= 0 && sectors.length < fat.length; sector = fat[sector] ?? -1)
    sectors.push(read(sector));
  return Buffer.concat(sectors);
}

export interface CompoundFile {
  has(name: string): boolean;
  /** The content of a stream; undefined if there is none with this name. */
  read(name: string): Buffer | undefined;
}

export function openCompoundFile(file: Buffer): CompoundFile {
  const size = 1 << file.readUInt16LE(HEADER.sectorSizeBits);
  const readSector = (sector: number) => file.subarray((sector + 1) * size, (sector + 2) * size);

  const fatSectors = numbersIn(file.subarray(HEADER.fatList, HEADER.end));
  // In files over 7 MB the list continues in further sectors, each of which ends with the number of the next one.
  let further = file.readInt32LE(HEADER.furtherFatList);
  while (further >= 0 && fatSectors.length * size < file.length) {
    const list = numbersIn(readSector(further));
    further = list.pop() ?? -1;
    fatSectors.push(...list);
  }
  const fat = fatSectors.filter((sector) => sector >= 0).flatMap((sector) => numbersIn(readSector(sector)));
  const directory = joinSectors(fat, file.readInt32LE(HEADER.directoryStart), readSector);
  const find = (name: string) => directory.indexOf(Buffer.from(`${name}\0`, 'utf16le'));

  /** Small streams are in sectors of their own, within the stream of the first directory entry. */
  function readSmallStream(first: number): Buffer {
    const sectors = joinSectors(fat, directory.readInt32LE(ENTRY.firstSector), readSector);
    const smallFat = numbersIn(joinSectors(fat, file.readInt32LE(HEADER.smallFatStart), readSector));
    return joinSectors(smallFat, first, (sector) =>
      sectors.subarray(sector * SMALL_SECTOR, (sector + 1) * SMALL_SECTOR),
    );
  }

  return {
    has: (name) => find(name) >= 0,
    read(name) {
      const entry = find(name);
      if (entry < 0) return undefined;
      const first = directory.readInt32LE(entry + ENTRY.firstSector);
      const length = directory.readUInt32LE(entry + ENTRY.size);
      const isSmall = length < file.readUInt32LE(HEADER.smallStreamLimit);
      const stream = isSmall ? readSmallStream(first) : joinSectors(fat, first, readSector);
      return stream.subarray(0, length);
    },
  };
}
