import { letterSum } from '../core';
import type { ProspectCompany } from '../prospects/records';
import text from './findings.json?raw';

/** What a background check found out about a company, apart from its imports. */
export interface CheckFindings {
  conclusion: string;
  /** How to be paid for the first order. */
  terms: string;
  risk: string;
  founded: number;
  owners: string;
  channels: string;
  ownBrand: string;
  clue: string;
}

const { conclusions, owners, channels, ownBrands, clues } = JSON.parse(text) as {
  /** Several entries with the same conclusion make it more frequent. */
  conclusions: Pick<CheckFindings, 'conclusion' | 'terms' | 'risk'>[];
} & Record<'owners' | 'channels' | 'ownBrands' | 'clues', string[]>;

/** The same for the same company, whoever asks. */
export function findingsAbout({ display_name }: Pick<ProspectCompany, 'display_name'>): CheckFindings {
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
