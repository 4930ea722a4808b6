import type { Trade } from './example';
import { cityInEnglish } from './places';

/** The city in English; "China" when it is unknown. */
export const cityOf = ({ facts: { city = '' } }: Trade): string => cityInEnglish(city) ?? 'China';

const UNITS: [RegExp, string][] = [
  [/[件个只条片]$/, 'pcs'],
  [/平方?米$/, 'sqm'],
  [/套$/, 'sets'],
  [/箱$/, 'cartons'],
  [/米$/, 'm'],
  [/吨$/, 't'],
  [/双$/, 'pairs'],
  [/[台辆]$/, 'units'],
];
/** An amount in English: "300 pcs" for "300 件". */
export function amountInEnglish(amount: string): string {
  const [unit, english] = UNITS.find(([words]) => words.test(amount)) ?? [];
  return unit
    ? `${amount.replace(unit, '').trim()} ${english}`
    : /\d$/.test(amount)
      ? `${amount} pcs`
      : amount;
}

/** Sample and delivery times: "7 天出样，30 天交货"; '' when unknown. */
export const deliveryTimesText = ({ facts: { sampleDays, leadDays } }: Trade, between = '，'): string =>
  [sampleDays && `${sampleDays} 天出样`, leadDays && `${leadDays} 天交货`].filter(Boolean).join(between);

/** The same as an English sentence. */
export function deliveryTimesInEnglish({ facts: { sampleDays, leadDays } }: Trade): string {
  const days = leadDays?.replace(/[至到~]/, '–');
  if (sampleDays && days)
    return `Samples leave within ${sampleDays} days, mass production takes ${days} days.`;
  if (sampleDays) return `Samples leave within ${sampleDays} days.`;
  return days ? `Mass production takes ${days} days.` : 'Samples and a price list can leave this week.';
}

/** The certificates: "CE 与 RoHS 齐全"; '' when none are known. */
export const certificatesText = ({ certificates: { held } }: Trade): string =>
  held.length ? `${held.slice(0, 2).join(' 与 ')} 齐全` : '';
export const certificatesInEnglish = ({ certificates: { held } }: Trade): string =>
  held.length ? ` ${held.slice(0, 3).join(held.length > 2 ? ', ' : ' and ')} files are included.` : '';

/** The company's selling points. */
export const strengthsText = (trade: Trade): string =>
  [deliveryTimesText(trade), certificatesText(trade)].filter(Boolean).join('，') ||
  `专做${trade.goods[0].name}`;
