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

/** Parts of the world, as answers name them. */
const REGIONS: Record<string, string> = {
  '欧盟 欧洲': 'DE FR PL IT ES NL SE DK FI BE AT PT GR CZ HU RO IE BG HR SK SI LT LV EE LU CY MT',
  中东: 'SA AE QA KW BH OM JO IL IQ IR LB TR',
  东南亚: 'VN TH ID MY PH SG KH MM LA',
  '南美 拉美': 'BR AR CL PE CO EC UY PY BO MX',
  非洲: 'NG KE ZA EG GH TZ MA DZ ET CI SN UG',
};
export const regionOf = ({ code }: Market): string =>
  Object.entries(REGIONS).find(([, codes]) => codes.includes(code))?.[0] ?? '';
export const isInEuropeanUnion = (market: Market): boolean => regionOf(market).startsWith('欧盟');

export const countryOf = ({ code }: Market): Country => COUNTRIES.get(code) ?? OTHERS;
