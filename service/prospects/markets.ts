/** Words from which companies and contacts of a country are invented. */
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

const [inChinese, inEnglish] = ['zh-CN', 'en'].map((language) => {
  const names = new Intl.DisplayNames(language, { type: 'region' });
  return (code: string) => names.of(code) ?? code;
}) as [(code: string) => string, (code: string) => string];

/** Names for the countries whose line has none of its own. */
const USUAL =
  'Northgate, Blue Harbour, Silverline, Eastfield, Summit, Evergreen, Bright Star, Riverside, Golden Leaf | Trading, Imports, Distribution, Supply | Co. Ltd | Alex Novak, Maria Santos, Daniel Kim, Sara Haddad, Ivan Petrov, Laura Bennett, Omar Rahman, Nina Kovac, Peter Lindqvist, Grace Tan, Victor Moreau, Elena Costa, Samuel Okoye';

/** Reads lines with country code, dialling code, port and cities; then names, trades and form of companies, and people. */
const readMarkets = (lines: string): Market[] =>
  lines
    .trim()
    .split(/\n|; /)
    .map((line) => {
      const [, code = '', dial = '', port = '', places = '', names = USUAL] =
        /^(\w+) (\d+) (.+?): ([^|]*?)(?: \| (.*))?$/.exec(line) ?? [];
      const [roots = [], trades = [], [form = ''] = [], people = []] = names
        .split(' | ')
        .map((list) => list.split(/, (?!Ltd)/));
      const cities = places.split(', ');
      const name = code === 'AE' ? '阿联酋' : inChinese(code);
      return { code, name, dial: `+${dial}`, port, cities, roots, trades, form, people };
    });

export const MARKETS: Market[] = readMarkets(`
DE 49 Hamburg: Hamburg, Köln, Leipzig, Stuttgart, Bremen, Nürnberg | Nordwind, Silberbach, Eichwald, Morgenfeld, Falkenried, Sternau, Rheinkamp, Lindenhof, Weserland, Altmühl, Kranichsee | Handels, Import, Vertriebs, Großhandels | GmbH | Jonas Reimann, Katrin Albers, Felix Brandner, Miriam Voss, Tobias Lenz, Svenja Harms, Jan Petersen, Nadine Krüger, Lukas Hartung, Petra Engels, Stefan Wirth, Anja Lorenz
FR 33 Le Havre: Lyon, Nantes, Lille, Bordeaux, Toulouse | Clairval, Maison Doré, Belrive, Hautpré, Montségur, Lavandier, Rochebelle, Vertbois, Sainte-Lune | Distribution, Import, Négoce, Comptoir | SARL | Camille Perrin, Hugo Marchal, Élodie Vasseur, Julien Tessier, Nora Lemaire, Claire Fontanel, Antoine Barrois, Sylvie Rocher, Mathieu Garnier, Laure Delmas, Paul Chevrel, Inès Morvan
US 1 Los Angeles: Portland, Austin, Columbus, Denver, Charlotte, Sacramento | Copperline, Bluepine, Harrowgate, Summit Oak, Redfern, Lakemont, Ironbrook, Quarryhill, Foxglove, Westmere, Northfold | Supply, Trading, Wholesale, Imports | Inc. | Megan Holloway, Derek Sutter, Priya Nambiar, Caleb Winslow, Andrea Kessler, Marcus Boyle, Laura Whitcomb, Kevin Strand, Denise Calloway, Brian Ostrow, Hannah Pruitt, Eric Langford
GB 44 Felixstowe: Leeds, Bristol, Norwich, Sheffield, Cardiff | Hartwell, Ashcombe, Thornley, Greyfriar, Pennick, Larkspur, Oakhaven, Millbrook | Trading, Supplies, Imports, Merchants | Ltd | Olivia Marsden, Callum Reeves, Harriet Boyd, Owen Tranter, Zara Whitlock, Simon Aldridge, Emma Kershaw, Daniel Prowse, Lucy Fairhurst, Graham Tilney, Rachel Ormond, Peter Winslade
MX 52 Manzanillo: Monterrey, Guadalajara, Puebla, Querétaro, León | Sierra Clara, Costaverde, El Roble, Altavista, Puente Real, Luna Norte, Tres Ríos, Piedra Azul | Comercial, Importadora, Distribuidora, Suministros | S.A. de C.V. | Valeria Montaño, Diego Arriaga, Lucía Barragán, Emilio Zavala, Renata Cisneros, Sofía Ledesma, Héctor Olvera, Paola Quintana, Andrés Carmona, Mariana Solís, Javier Rentería, Daniela Tovar
PL 48 Gdynia: Poznań, Łódź, Wrocław, Katowice, Lublin | Lumena, Jasny Dom, Wiśla, Srebrna, Dębowa, Północ, Karpacz, Zielony Bór | Hurt, Import, Dystrybucja, Handel | Sp. z o.o. | Tomasz Zieliński, Agnieszka Wrona, Marek Kubiak, Joanna Sikora, Piotr Lasota, Anna Majewska, Paweł Gajda, Ewa Stolarz, Michał Rybak, Katarzyna Bielak, Adam Szulc, Marta Czapla
IT 39 Genova: Milano, Bologna, Torino, Verona, Padova | Casa Aurea, Lumina, Colleverde, Bellariva, Fontedoro, Pietrachiara, Ventolina | Distribuzione, Forniture, Import, Commerciale | S.r.l. | Giulia Ferraris, Matteo Bonetti, Chiara Landi, Davide Moroni, Elisa Ravasi, Luca Ferrero, Sara Colombari, Marco Vitali, Francesca Bellini, Paolo Marchetti, Silvia Grandi, Andrea Fosco
ES 34 Valencia: Valencia, Zaragoza, Sevilla, Bilbao, Murcia | Casa Brillante, Solnaciente, Montealto, Rioverde, La Encina, Puertoluz | Comercial, Importaciones, Suministros, Mayorista | S.L. | Marisol Vega, Álvaro Crespo, Nuria Salcedo, Iván Montero, Carla Ibáñez, Javier Cuesta, Lucía Ferrer, Pablo Arranz, Elena Robledo, Sergio Lozano, Marta Cañizares, Diego Pastor
NL 31 Rotterdam: Rotterdam, Utrecht, Eindhoven, Zwolle, Breda | Waterkant, Groenhof, Tulpenveld, Noorderlicht, Zilverberg, Duinrand | Handel, Groothandel, Import, Trading | B.V. | Sanne de Wit, Bram Hoekstra, Lotte Kuiper, Daan Verbeek, Fleur Mulder, Thijs Bakker, Femke Visser, Ruben Postma, Iris Dekker, Joost Veenstra, Maaike Brouwer, Niels Kramer
CL 56 San Antonio: Santiago, Concepción, Antofagasta, Temuco | Andes Sol, Cordillera, Punta Norte, Valle Claro, Austral, Mirador | Comercial, Importadora, Energía, Distribuidora | SpA | Constanza Rivas, Matías Fuenzalida, Javiera Pinto, Tomás Olivares, Francisca Lagos, Sebastián Araya, Camila Bustos, Diego Sepúlveda, Antonia Vidal, Felipe Cárdenas, Isidora Parra, Ignacio Leiva
AE 971 Jebel Ali: Dubai, Sharjah, Abu Dhabi | Oriel, Al Noor Gate, Palm Crest, Desert Pearl, Gulfline, Saffron Bay | Trading, General Trading, Projects, Supplies | FZE | Omar Haddad, Layla Mansour, Rashid Al Farsi, Hana Qureshi, Yusuf Darwish, Mariam Saleh, Khalid Nasser, Noura Hamdan, Tariq Aziz, Salma Rahim, Imran Sheikh, Dina Khoury
VN 84 Hai Phong: Ho Chi Minh City, Hanoi, Da Nang, Hai Phong | An Phuc, Binh Minh, Hoa Sen Vang, Nam Viet Home, Sao Bac, Thanh Cong | Trading, Home, Import Export, Retail | Co., Ltd | Ha Nguyen, Bao Tran, Anh Le, Huy Pham, Lan Do, Tuan Vu, Mai Hoang, Dung Bui, Linh Dang, Nam Ngo, Thao Duong, Long Phan
TH 66 Laem Chabang: Bangkok, Chiang Mai, Chonburi | Siam Lotus, Chao Dee, Golden Chedi, Ruen Thai, Andaman Star | Trading, Stationery, Supply, Retail | Co., Ltd. | Somchai Prasert, Kanya Wongsa, Niran Suksai, Malee Charoen, Arthit Suwan, Ploy Chaiyasit, Chai Rattana, Nok Srisuk, Krit Boonmee, Dao Thongchai, Wit Saelim, Fah Intara
ZA 27 Durban: Johannesburg, Durban, Cape Town, Pretoria | Karoo Light, Protea, Highveld, Umhlanga, Baobab, Springbok Ridge, Drakens | Mining Supplies, Distributors, Trading, Industrial | (Pty) Ltd | Thandi Mokoena, Pieter van Rooyen, Lerato Dlamini, Craig Naidoo, Sipho Ndlovu, Annelie Botha, Themba Khumalo, Michelle Jacobs, Johan Steyn, Nomsa Zulu, Riaan Venter, Ayanda Sithole
NO 47 Oslo: Oslo, Bergen, Trondheim, Stavanger | Bluefjord, Nordlys, Fjellheim, Havglimt, Granli, Vinterdal | Handel, Engros, Import, Interiør | AS | Magnus Haugen, Ingrid Solberg, Solveig Dahl, Eirik Strand, Lars Berge, Kari Nygård, Henrik Moen, Silje Bakken, Jonas Lie, Marit Aas, Anders Holm, Nina Foss
JP 81 Yokohama: Tokyo, Osaka, Nagoya, Fukuoka | Aozora, Hinode, Midorigawa, Tsukimi, Shirakaba, Kazehaya | Shoji, Trading, Sangyo, Boeki | K.K. | Haruka Minami, Kenji Oshiro, Yui Takeda, Daichi Sakurai, Takumi Hayashi, Aya Morita, Shota Kimura, Emi Nakano, Ryo Fujii, Mika Ueda, Satoshi Arai, Kana Okada
BR 55 Santos: São Paulo, Curitiba, Campinas, Recife | Verdemar, Serra Azul, Boa Luz, Ipê Dourado, Rio Claro Sul | Comércio, Importadora, Distribuidora, Atacado | Ltda. | Beatriz Camargo, Rafael Toledo, Larissa Moura, Thiago Pacheco, Camila Freitas, Bruno Siqueira, Fernanda Lacerda, Gustavo Prado, Juliana Braga, Lucas Amaral, Patrícia Nunes, André Leal
CA 1 Vancouver: Toronto, Calgary, Ottawa, Winnipeg | Maplecrest, Northern Loon, Birchway, Cedar Falls, Glacier Point | Hardware, Imports, Supply, Wholesale | Inc. | Sophie Tremblay, Liam Carrick, Anjali Mehta, Noah Pelletier, Emily Fraser, Marc Gagnon, Olivia Sinclair, Ryan Mackay, Chloé Lavoie, Ethan Boyle, Grace Chung, Daniel Roy
`);
const ALL_MARKETS = [
  ...MARKETS,
  ...readMarkets(`
AU 61 Melbourne: Sydney, Melbourne, Brisbane; NZ 64 Auckland: Auckland, Christchurch; KR 82 Busan: Seoul, Busan, Incheon; IN 91 Mumbai: Mumbai, Delhi, Chennai; PK 92 Karachi: Karachi, Lahore; BD 880 Chattogram: Dhaka; LK 94 Colombo: Colombo
ID 62 Jakarta: Jakarta, Surabaya; MY 60 Klang: Kuala Lumpur, Penang; PH 63 Manila: Manila, Cebu; SG 65 Singapore: Singapore; KH 855 Sihanoukville: Phnom Penh; MM 95 Yangon: Yangon
RU 7 Vladivostok: Moscow, Kazan; UA 380 Odesa: Kyiv, Lviv; KZ 7 Aktau: Almaty, Astana; UZ 998 Aktau: Tashkent, Samarkand; GE 995 Poti: Tbilisi, Batumi; TR 90 Mersin: Istanbul, Izmir, Bursa
SA 966 Dammam: Riyadh, Jeddah; QA 974 Doha: Doha; KW 965 Shuwaikh: Kuwait City; IL 972 Haifa: Tel Aviv, Haifa; JO 962 Aqaba: Amman; OM 968 Sohar: Muscat; BH 973 Khalifa: Manama; IQ 964 Umm Qasr: Baghdad, Basra
EG 20 Alexandria: Cairo, Alexandria; MA 212 Casablanca: Casablanca, Rabat; DZ 213 Algiers: Algiers, Oran; TN 216 Radès: Tunis, Sfax; NG 234 Lagos: Lagos, Abuja; GH 233 Tema: Accra; KE 254 Mombasa: Nairobi, Mombasa; TZ 255 Dar es Salaam: Dar es Salaam, Arusha; UG 256 Mombasa: Kampala; ET 251 Djibouti: Addis Ababa
SE 46 Gothenburg: Stockholm, Malmö; DK 45 Aarhus: Copenhagen, Aarhus; FI 358 Helsinki: Helsinki, Tampere; LT 370 Klaipėda: Vilnius, Kaunas; LV 371 Riga: Riga; EE 372 Tallinn: Tallinn, Tartu; IE 353 Dublin: Dublin, Cork; BE 32 Antwerp: Antwerp, Ghent
AT 43 Koper: Vienna, Graz; CH 41 Basel: Zurich, Basel; CZ 420 Hamburg: Prague, Brno; HU 36 Koper: Budapest, Debrecen; SK 421 Koper: Bratislava, Košice; PT 351 Leixões: Lisbon, Porto; GR 30 Piraeus: Athens, Thessaloniki
RO 40 Constanța: Bucharest, Cluj; BG 359 Varna: Sofia, Plovdiv; HR 385 Rijeka: Zagreb, Split; SI 386 Koper: Ljubljana, Maribor; RS 381 Bar: Belgrade, Novi Sad
AR 54 Buenos Aires: Buenos Aires, Rosario; CO 57 Cartagena: Bogotá, Medellín; PE 51 Callao: Lima, Arequipa; EC 593 Guayaquil: Quito, Guayaquil; UY 598 Montevideo: Montevideo; BO 591 Arica: Santa Cruz, La Paz
PA 507 Colón: Panama City; CR 506 Limón: San José; GT 502 Puerto Quetzal: Guatemala City; DO 1 Caucedo: Santo Domingo; PY 595 Asunción: Asunción; VE 58 La Guaira: Caracas; HN 504 Puerto Cortés: San Pedro Sula; NI 505 Corinto: Managua; SV 503 Acajutla: San Salvador; JM 1 Kingston: Kingston; TT 1 Port of Spain: Port of Spain
IR 98 Bandar Abbas: Tehran, Isfahan; MN 976 Tianjin: Ulaanbaatar; NP 977 Kolkata: Kathmandu; KG 996 Aktau: Bishkek; TJ 992 Aktau: Dushanbe; AZ 994 Baku: Baku; AM 374 Poti: Yerevan; LB 961 Beirut: Beirut; LY 218 Tripoli: Tripoli; LA 856 Bangkok: Vientiane; MV 960 Malé: Malé; FJ 679 Suva: Suva; PG 675 Lae: Port Moresby
SN 221 Dakar: Dakar; CI 225 Abidjan: Abidjan; CM 237 Douala: Douala; AO 244 Luanda: Luanda; MZ 258 Maputo: Maputo; ZM 260 Dar es Salaam: Lusaka; ZW 263 Beira: Harare; BW 267 Durban: Gaborone; NA 264 Walvis Bay: Windhoek; RW 250 Mombasa: Kigali; MG 261 Toamasina: Antananarivo; MU 230 Port Louis: Port Louis; CD 243 Matadi: Kinshasa; SD 249 Port Sudan: Khartoum
CY 357 Limassol: Limassol; MT 356 Valletta: Valletta; LU 352 Antwerp: Luxembourg; IS 354 Reykjavík: Reykjavík; AL 355 Durrës: Tirana; MK 389 Thessaloniki: Skopje; BA 387 Ploče: Sarajevo; ME 382 Bar: Podgorica; MD 373 Constanța: Chișinău
`),
];

/** Other names of markets; a region stands for several countries, the most important first. */
const REGIONS: [words: RegExp, codes: string][] = [
  [
    /欧洲|欧盟|欧美|\bEurope\b|\bEU\b/i,
    'DE FR NL GB PL IT ES NO SE DK FI BE AT CH PT GR CZ HU RO IE SK SI HR BG LT LV EE LU',
  ],
  [/北欧/, 'NO SE DK FI IS'],
  [/东欧/, 'PL CZ RO HU SK BG UA'],
  [/南欧/, 'IT ES GR PT'],
  [/北美|美加|欧美|North America/i, 'US CA'],
  [/(?<![南北拉丁])美洲/, 'US CA MX BR CL AR CO PE UY EC'],
  [/中东|Middle East/i, 'AE SA QA KW IL TR OM BH JO'],
  [/东南亚|东盟|Southeast Asia/i, 'VN TH MY ID PH SG KH LA MM'],
  [/南美|拉美|拉丁美洲|South America/i, 'CL BR MX AR CO PE UY EC'],
  [/非洲|Africa/i, 'ZA NG KE GH EG MA TZ ET'],
  [/日韩/, 'JP KR'],
  [/大洋洲/, 'AU NZ'],
  [/\b(?:USA|US|United States|America)\b/, 'US'],
  [/\b(?:UK|Britain)\b/, 'GB'],
  [/\bUAE\b|Dubai/, 'AE'],
];
/** The codes of all countries of the regions that a text names. */
export const countriesOfRegions = (text: string): string[][] =>
  REGIONS.flatMap(([words, codes]) => (words.test(text) ? [codes.split(' ')] : []));
const SHORT_NAMES: Record<string, string> = {
  SA: '沙特',
  ID: '印尼',
  AU: '澳洲',
  AE: '迪拜',
  BD: '孟加拉',
  DO: '多米尼加',
  BA: '波黑',
  CD: '刚果',
};
const NAMES = ALL_MARKETS.flatMap((one) =>
  [one.name, inChinese(one.code), inEnglish(one.code), SHORT_NAMES[one.code] ?? one.name].map((name) => ({
    name,
    one,
  })),
)
  // Longer names first: "印度尼西亚" must not match "印度".
  .toSorted((a, b) => b.name.length - a.name.length);

/** The markets named in a text, in their order. Regions are used only when no country is named. */
export function findMarkets(text: string): Market[] {
  const places = new Map<Market, number>();
  // A province of China.
  let rest = text.replaceAll('内蒙古', '   ');
  for (const { name, one } of NAMES) {
    const at = rest.indexOf(name);
    if (at < 0) continue;
    places.set(one, Math.min(at, places.get(one) ?? at));
    rest = rest.replaceAll(name, ' '.repeat(name.length));
  }
  if (places.size) return [...places].toSorted(([, a], [, b]) => a - b).map(([one]) => one);
  const codes = new Set(countriesOfRegions(text).flatMap((region) => region.slice(0, 3)));
  return [...codes].flatMap((code) => ALL_MARKETS.find((one) => one.code === code) ?? []);
}

const ANY_NAME = new RegExp(
  [
    ...NAMES.map(({ name }) => (/^\w/.test(name) ? `\\b${name}\\b` : name)),
    ...REGIONS.map(([words]) => words.source),
  ].join('|'),
  'gi',
);
/** Removes the names of markets from a text. */
export const withoutMarkets = (text: string): string => text.replaceAll(ANY_NAME, ' ');

const marketByCode = (code: string) => ALL_MARKETS.find((one) => one.code === code.toUpperCase());
export const marketOfCountry = (code: string): Market => marketByCode(code) ?? (MARKETS[0] as Market);

/** A country's Chinese name by its two-letter code. */
export const countryName = (code: string): string =>
  marketByCode(code)?.name ?? (/^[a-z]{2}$/i.test(code) ? inChinese(code.toUpperCase()) : code);
