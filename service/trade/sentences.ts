import type { Trade } from './example';
import { isLatin } from './goods';
import { cityInEnglish } from './places';

/** The city in English: "Ningbo, China"; only "China" when it is unknown. */
export const cityOf = ({ facts: { city = '' } }: Trade): string =>
  [cityInEnglish(city), 'China'].filter(Boolean).join(', ');

const UNITS =
  '[件个只条片把支根张块] pcs|平方?米? sqm|套 sets|箱 cartons|[包袋] bags|瓶 bottles|盒 boxes|桶 drums|卷 rolls|公斤 kg|米 m|瓦 W|吨 tonnes|[双对副] pairs|[台辆] units|柜 containers'
    .split('|')
    .map((line) => line.split(' ') as [string, string]);
export const POWERS: Record<string, number> = { 千: 1000, 万: 10_000, 亿: 100_000_000 };
/** An amount in English: "40,000 pcs" for "4 万件"; undefined when its unit has no English name. */
export function amountInEnglish(amount: string): string | undefined {
  const [, feet] = /([24]0)\s*(?:英?尺)?[高小大]?柜/.exec(amount) ?? [];
  if (feet || /^(?:一个.?|整)柜$/.test(amount)) return `one ${feet ? `${feet}-foot ` : ''}container`;
  const [, number = '', power = '', unit = ''] = /([\d,.]+)\s*([千万亿]?)\s*(.*)$/.exec(amount) ?? [];
  if (!number) return undefined;
  const count = Number(number.replaceAll(',', '')) * (POWERS[power] ?? 1);
  const english = UNITS.find(([words]) => new RegExp(`${words}$`).test(unit))?.[1] ?? (unit || 'pcs');
  const inSingular = count === 1 ? english.replace(/(?<=x)es$|s$/, '') : english;
  return isLatin(english) ? `${count.toLocaleString('en-US')} ${inSingular}` : undefined;
}

/** Sample and delivery times: "7 天出样，30 天交货"; '' when unknown. */
export const deliveryTimesText = ({ facts: { sampleDays, leadDays } }: Trade, between = '，'): string =>
  [sampleDays && `${sampleDays} 天出样`, leadDays && `${leadDays} 天交货`].filter(Boolean).join(between);

/** The certificates: "CE 与 RoHS 齐全"; '' when none are known. */
export const certificatesText = ({ certificates: { held } }: Trade): string =>
  held.length ? `${held.slice(0, 2).join(' 与 ')} 齐全` : '';

/** The company's selling points. */
export const strengthsText = (trade: Trade): string =>
  [deliveryTimesText(trade), certificatesText(trade)].filter(Boolean).join('，') ||
  `专做${trade.goods[0].name}`;
