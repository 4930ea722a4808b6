import { countriesOfRegions, type Market } from '../../prospects/markets';
import { rowsOf } from '../../outreach/texts/sentence';
import lines from './countries.txt?raw';

/** What buyers in a country care about, and which papers and labels the goods need. "--" stands for all other countries. */
const COUNTRIES = new Map(
  rowsOf(lines).map(([code = '', values = '', papers = '']) => [code, { values, papers }]),
);
export const countryOf = ({ code }: Market) => (COUNTRIES.get(code) ?? COUNTRIES.get('--'))!;

export const isInEuropeanUnion = ({ code }: Market): boolean =>
  countriesOfRegions('欧盟').flat().includes(code);
