/** Words from which invented companies and people of a country are put together. */
export interface Market {
  code: string;
  name: string;
  cities: string[];
  port: string;
  roots: string[];
  trades: string[];
  form: string;
  people: string[];
  dial: string;
}

const market = (code: string, name: string, dial: string, port: string, words: string[]): Market => {
  const [cities = [], roots = [], trades = [], [form = ''] = [], people = []] = words.map((line) =>
    line.split(', '),
  );
  return { code, name, dial, port, cities, roots, trades, form, people };
};

export const MARKETS: Market[] = [
  market('DE', '德国', '+49', 'Hamburg', [
    'Hamburg, Köln, Leipzig, Stuttgart, Bremen, Nürnberg',
    'Nordwind, Silberbach, Eichwald, Morgenfeld, Falkenried, Sternau, Rheinkamp, Lindenhof, Weserland, Altmühl, Kranichsee',
    'Handels, Import, Vertriebs, Großhandels',
    'GmbH',
    'Jonas Reimann, Katrin Albers, Felix Brandner, Miriam Voss, Tobias Lenz, Svenja Harms',
  ]),
  market('FR', '法国', '+33', 'Le Havre', [
    'Lyon, Nantes, Lille, Bordeaux, Toulouse',
    'Clairval, Maison Doré, Belrive, Hautpré, Montségur, Lavandier, Rochebelle, Vertbois, Sainte-Lune',
    'Distribution, Import, Négoce, Comptoir',
    'SARL',
    'Camille Perrin, Hugo Marchal, Élodie Vasseur, Julien Tessier, Nora Lemaire',
  ]),
  market('US', '美国', '+1', 'Los Angeles', [
    'Portland, Austin, Columbus, Denver, Charlotte, Sacramento',
    'Copperline, Bluepine, Harrowgate, Summit Oak, Redfern, Lakemont, Ironbrook, Quarryhill, Foxglove, Westmere, Northfold',
    'Supply, Trading, Wholesale, Imports',
    'Inc.',
    'Megan Holloway, Derek Sutter, Priya Nambiar, Caleb Winslow, Andrea Kessler, Marcus Boyle',
  ]),
  market('GB', '英国', '+44', 'Felixstowe', [
    'Leeds, Bristol, Norwich, Sheffield, Cardiff',
    'Hartwell, Ashcombe, Thornley, Greyfriar, Pennick, Larkspur, Oakhaven, Millbrook',
    'Trading, Supplies, Imports, Merchants',
    'Ltd',
    'Olivia Marsden, Callum Reeves, Harriet Boyd, Owen Tranter, Zara Whitlock',
  ]),
  market('MX', '墨西哥', '+52', 'Manzanillo', [
    'Monterrey, Guadalajara, Puebla, Querétaro, León',
    'Sierra Clara, Costaverde, El Roble, Altavista, Puente Real, Luna Norte, Tres Ríos, Piedra Azul',
    'Comercial, Importadora, Distribuidora, Suministros',
    'S.A. de C.V.',
    'Valeria Montaño, Diego Arriaga, Lucía Barragán, Emilio Zavala, Renata Cisneros',
  ]),
  market('PL', '波兰', '+48', 'Gdynia', [
    'Poznań, Łódź, Wrocław, Katowice, Lublin',
    'Lumena, Jasny Dom, Wiśla, Srebrna, Dębowa, Północ, Karpacz, Zielony Bór',
    'Hurt, Import, Dystrybucja, Handel',
    'Sp. z o.o.',
    'Tomasz Zieliński, Agnieszka Wrona, Marek Kubiak, Joanna Sikora, Piotr Lasota',
  ]),
  market('IT', '意大利', '+39', 'Genova', [
    'Milano, Bologna, Torino, Verona, Padova',
    'Casa Aurea, Lumina, Colleverde, Bellariva, Fontedoro, Pietrachiara, Ventolina',
    'Distribuzione, Forniture, Import, Commerciale',
    'S.r.l.',
    'Giulia Ferraris, Matteo Bonetti, Chiara Landi, Davide Moroni, Elisa Ravasi',
  ]),
  market('ES', '西班牙', '+34', 'Valencia', [
    'Valencia, Zaragoza, Sevilla, Bilbao, Murcia',
    'Casa Brillante, Solnaciente, Montealto, Rioverde, La Encina, Puertoluz',
    'Comercial, Importaciones, Suministros, Mayorista',
    'S.L.',
    'Marisol Vega, Álvaro Crespo, Nuria Salcedo, Iván Montero, Carla Ibáñez',
  ]),
  market('NL', '荷兰', '+31', 'Rotterdam', [
    'Rotterdam, Utrecht, Eindhoven, Zwolle, Breda',
    'Waterkant, Groenhof, Tulpenveld, Noorderlicht, Zilverberg, Duinrand',
    'Handel, Groothandel, Import, Trading',
    'B.V.',
    'Sanne de Wit, Bram Hoekstra, Lotte Kuiper, Daan Verbeek, Fleur Mulder',
  ]),
  market('CL', '智利', '+56', 'San Antonio', [
    'Santiago, Concepción, Antofagasta, Temuco',
    'Andes Sol, Cordillera, Punta Norte, Valle Claro, Austral, Mirador',
    'Comercial, Importadora, Energía, Distribuidora',
    'SpA',
    'Constanza Rivas, Matías Fuenzalida, Javiera Pinto, Tomás Olivares',
  ]),
  market('AE', '阿联酋', '+971', 'Jebel Ali', [
    'Dubai, Sharjah, Abu Dhabi',
    'Oriel, Al Noor Gate, Palm Crest, Desert Pearl, Gulfline, Saffron Bay',
    'Trading, General Trading, Projects, Supplies',
    'FZE',
    'Omar Haddad, Layla Mansour, Rashid Al Farsi, Hana Qureshi',
  ]),
  market('VN', '越南', '+84', 'Hai Phong', [
    'Ho Chi Minh City, Hanoi, Da Nang, Hai Phong',
    'An Phuc, Binh Minh, Hoa Sen Vang, Nam Viet Home, Sao Bac, Thanh Cong',
    'Trading, Home, Import Export, Retail',
    'Co., Ltd',
    'Nguyen Thu Ha, Tran Quoc Bao, Le Minh Anh, Pham Gia Huy',
  ]),
  market('TH', '泰国', '+66', 'Laem Chabang', [
    'Bangkok, Chiang Mai, Chonburi',
    'Siam Lotus, Chao Dee, Golden Chedi, Ruen Thai, Andaman Star',
    'Trading, Stationery, Supply, Retail',
    'Co., Ltd.',
    'Somchai Prasert, Kanya Wongsa, Niran Suksai, Malee Charoen',
  ]),
  market('ZA', '南非', '+27', 'Durban', [
    'Johannesburg, Durban, Cape Town, Pretoria',
    'Karoo Light, Protea, Highveld, Umhlanga, Baobab, Springbok Ridge, Drakens',
    'Mining Supplies, Distributors, Trading, Industrial',
    '(Pty) Ltd',
    'Thandi Mokoena, Pieter van Rooyen, Lerato Dlamini, Craig Naidoo',
  ]),
  market('NO', '挪威', '+47', 'Oslo', [
    'Oslo, Bergen, Trondheim, Stavanger',
    'Bluefjord, Nordlys, Fjellheim, Havglimt, Granli, Vinterdal',
    'Handel, Engros, Import, Interiør',
    'AS',
    'Magnus Haugen, Ingrid Solberg, Solveig Dahl, Eirik Strand',
  ]),
  market('JP', '日本', '+81', 'Yokohama', [
    'Tokyo, Osaka, Nagoya, Fukuoka',
    'Aozora, Hinode, Midorigawa, Tsukimi, Shirakaba, Kazehaya',
    'Shoji, Trading, Sangyo, Boeki',
    'K.K.',
    'Haruka Minami, Kenji Oshiro, Yui Takeda, Daichi Sakurai',
  ]),
  market('BR', '巴西', '+55', 'Santos', [
    'São Paulo, Curitiba, Campinas, Recife',
    'Verdemar, Serra Azul, Boa Luz, Ipê Dourado, Rio Claro Sul',
    'Comércio, Importadora, Distribuidora, Atacado',
    'Ltda.',
    'Beatriz Camargo, Rafael Toledo, Larissa Moura, Thiago Pacheco',
  ]),
  market('CA', '加拿大', '+1', 'Vancouver', [
    'Toronto, Calgary, Ottawa, Winnipeg',
    'Maplecrest, Northern Loon, Birchway, Cedar Falls, Glacier Point',
    'Hardware, Imports, Supply, Wholesale',
    'Inc.',
    'Sophie Tremblay, Liam Carrick, Anjali Mehta, Noah Pelletier',
  ]),
];

const ALIASES: Record<string, string> = {
  欧洲: 'DE',
  北欧: 'NO',
  北美: 'US',
  中东: 'AE',
  迪拜: 'AE',
  东南亚: 'VN',
  南美: 'CL',
  非洲: 'ZA',
};

/** The market that a text names, else the one that was spoken of before, else Germany. */
export function marketOf(text: string, before = MARKETS[0] as Market): Market {
  const alias = Object.keys(ALIASES).find((word) => text.includes(word));
  const named = MARKETS.find(({ name }) => text.includes(name));
  return named ?? MARKETS.find(({ code }) => code === ALIASES[alias ?? '']) ?? before;
}

/** All markets that a text names, or the one that it means. */
export function marketsOf(text: string): Market[] {
  const named = MARKETS.filter(({ name }) => text.includes(name));
  return named.length ? named : [marketOf(text)];
}

const marketAt = (code: string) => MARKETS.find((one) => one.code === code.toUpperCase());
export const marketOfCountry = (code: string): Market => marketAt(code) ?? (MARKETS[0] as Market);

const names = new Intl.DisplayNames('zh-CN', { type: 'region' });
/** A country's Chinese name, by its code of two letters. */
export const countryName = (code: string): string =>
  marketAt(code)?.name ?? (/^[a-z]{2}$/i.test(code) ? (names.of(code.toUpperCase()) ?? code) : code);

export interface Product {
  name: string;
  english: string;
  hsCode: string;
  /** US dollars a piece. */
  price: number;
}
const PRODUCTS: Record<string, Omit<Product, 'name'>> = {
  太阳能灯: { english: 'Solar garden lights', hsCode: '940541', price: 6.4 },
  露营灯: { english: 'Rechargeable camping lanterns', hsCode: '851310', price: 7.9 },
  矿灯: { english: 'LED mining cap lamps', hsCode: '851310', price: 18.5 },
  筒灯: { english: 'Aluminium LED downlights', hsCode: '940511', price: 4.8 },
  灯具: { english: 'LED luminaires', hsCode: '940511', price: 9.6 },
  LED: { english: 'LED luminaires', hsCode: '940511', price: 9.6 },
  五金: { english: 'Hand tools and hardware', hsCode: '820559', price: 3.2 },
  工具: { english: 'Hand tools', hsCode: '820559', price: 5.1 },
  包装: { english: 'Food packaging paper boxes', hsCode: '481920', price: 0.32 },
  宠物: { english: 'Pet supplies', hsCode: '420100', price: 4.1 },
  厨具: { english: 'Kitchenware', hsCode: '732393', price: 6.7 },
  餐具: { english: 'Tableware', hsCode: '691110', price: 2.4 },
  家具: { english: 'Wooden furniture', hsCode: '940360', price: 48 },
  文具: { english: 'Stationery', hsCode: '960810', price: 0.45 },
  花盆: { english: 'Flower pots', hsCode: '392690', price: 1.9 },
  园艺: { english: 'Garden tools', hsCode: '820190', price: 4.4 },
  耳机: { english: 'Wireless earphones', hsCode: '851830', price: 8.2 },
  玩具: { english: 'Educational toys', hsCode: '950300', price: 5.8 },
  纺织: { english: 'Home textiles', hsCode: '630260', price: 6.2 },
  家居: { english: 'Home decor', hsCode: '940599', price: 7.3 },
};

/** The goods that a text names; LED lights, which the seed accounts sell, when it names none. */
export function productOf(text: string, before = ''): Product {
  const namedIn = (words: string) => Object.keys(PRODUCTS).find((word) => words.toUpperCase().includes(word));
  const name = namedIn(text) ?? namedIn(before) ?? '灯具';
  return { name: name === 'LED' ? 'LED 灯具' : name, ...(PRODUCTS[name] as Omit<Product, 'name'>) };
}
