import { letterSum } from '../core';
import text from './findings.json?raw';

const { conclusions, owners, channels, ownBrands, clues } = JSON.parse(text) as {
  /** Several entries with the same conclusion make it more frequent. The terms are those of the first order. */
  conclusions: Record<'conclusion' | 'terms' | 'risk', string>[];
} & Record<'owners' | 'channels' | 'ownBrands' | 'clues', string[]>;

/** What a background check finds out about a company, apart from its imports: the same, whoever asks. */
export function findingsAbout({ display_name }: { display_name: string }) {
  const number = letterSum(display_name.trim().toLowerCase());
  const pick = <T>(list: readonly T[], step = 1) => list[Math.floor(number / step) % list.length] as T;
  return {
    ...pick(conclusions),
    founded: 1984 + (number % 31),
    owners: pick(owners, 2),
    channels: pick(channels, 3),
    ownBrand: pick(ownBrands, 5),
    clue: pick(clues, 7),
  };
}
export type CheckFindings = ReturnType<typeof findingsAbout>;
