import type { Market } from '../../prospects/markets';
import lines from './countries.txt?raw';

interface Country {
  /** What buyers care about. */
  values: string;
  /** Which papers and labels the goods need. */
  papers: string;
}

const COUNTRIES = new Map(
  lines
    .trim()
    .split('\n')
    .map((line): [string, Country] => {
      const [code = '', values = '', papers = ''] = line.split('|');
      return [code, { values, papers }];
    }),
);
const OTHERS: Country = {
  values: '价格、交期和能不能小批量试单',
  papers: '要哪些认证和标签，请买家或他的报关行列一份清单',
};

const EUROPEAN_UNION = new Set(
  'DE FR PL IT ES NL SE DK FI BE AT PT GR CZ HU RO IE BG HR SK SI LT LV EE LU CY MT'.split(' '),
);
export const isInEuropeanUnion = ({ code }: Market): boolean => EUROPEAN_UNION.has(code);

export const countryOf = ({ code }: Market): Country => COUNTRIES.get(code) ?? OTHERS;
