/** Example data for the gallery. */
export interface ExampleCompany {
  id: number;
  name: string;
  place: string;
  industry: string;
  imports: number;
  worth: number;
  contact: string;
  seen: string;
}

export const COMPANIES: readonly ExampleCompany[] = [
  {
    id: 1,
    name: 'Nordwind Leuchten GmbH',
    place: '德国 · 汉堡',
    industry: '照明批发',
    imports: 128,
    worth: 2480600,
    contact: 'Jonas Petersen',
    seen: '3 分钟前',
  },
  {
    id: 2,
    name: 'Casa Brillante S.L.',
    place: '西班牙 · 瓦伦西亚',
    industry: '家居连锁',
    imports: 46,
    worth: 712350,
    contact: 'Marisol Vega',
    seen: '昨天',
  },
  {
    id: 3,
    name: 'Internationale Handelsgesellschaft für Beleuchtung und Elektroinstallation Silberbach & Söhne mbH',
    place: '奥地利 · 圣珀尔滕',
    industry: '进口商，专营户外照明、庭院家具与季节性装饰用品，供应中欧六国的建材连锁店',
    imports: 9,
    worth: 58020,
    contact: '',
    seen: '12-08',
  },
];
