import type { ProspectCompany } from '../prospects/records';

export interface Goods {
  name: string;
  english: string;
  /** '' when unknown. */
  hsCode: string;
  /** In US dollars per piece. */
  price: number;
}

/** Stands in English texts for goods that nobody has named in English. */
export const UNNAMED = 'products';

export const newGoods = (name: string, english = UNNAMED): Goods => ({ name, english, hsCode: '', price: 6 });

const SUFFIX = '进口与批发';
/** The industry of an invented company names the goods for which it was found. */
export const industryOf = ({ name }: Goods): string => name + SUFFIX;
/** The goods for which a company was found; undefined for other companies. */
export const goodsOf = ({ industry, key_words }: Pick<ProspectCompany, 'industry' | 'key_words'>) =>
  industry.endsWith(SUFFIX) ? newGoods(industry.slice(0, -SUFFIX.length), key_words[0]) : undefined;
