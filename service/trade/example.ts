import { marketsIn, type Market } from '../prospects/markets';
import type { Figures } from './figures';
import { goodsNamed, type Product } from './goods';

/** What somebody sells, to whom, and what his company says of itself. */
export interface Trade {
  /** '' until somebody has named it. */
  company: string;
  /** The main goods first. */
  goods: [Product, ...Product[]];
  markets: Market[];
  figures: Figures;
  certificates: { held: string[]; pending: string[] };
  /** Pages that tell this. */
  sources: string[];
  /** Who signs mails. */
  sender: string;
  /** The goods are an example: nobody has told what they are. */
  isExample?: boolean;
}

/** Stands for the goods of somebody who has named none. */
export const EXAMPLE: Product = goodsNamed('日用百货');

/** The trade of the seed accounts. */
export const LAMPS: Trade = {
  company: '',
  goods: [goodsNamed('灯具'), goodsNamed('筒灯'), goodsNamed('露营灯'), goodsNamed('太阳能灯')],
  markets: marketsIn('德国、波兰、意大利'),
  figures: {
    founded: '2009',
    employees: '140',
    capacity: '月产能 40,000 件',
    moq: '300 件',
    sampleDays: '7',
    leadDays: '30',
    city: '宁波',
  },
  certificates: { held: ['CE', 'RoHS'], pending: ['ENEC'] },
  sources: [],
  sender: 'Lin Zhiyuan',
};
