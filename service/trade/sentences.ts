import type { Trade } from './example';
import { placeInEnglish } from './places';

/** The city in English; the country where no table has it. */
export const cityOf = ({ figures: { city = '' } }: Trade): string => placeInEnglish(city) ?? 'China';

const UNITS: [RegExp, string][] = [
  [/[件个只]$/, 'pcs'],
  [/套$/, 'sets'],
  [/箱$/, 'cartons'],
  [/米$/, 'm'],
  [/吨$/, 't'],
  [/双$/, 'pairs'],
  [/[台辆]$/, 'units'],
];
/** An amount in English: "300 件" is "300 pcs". */
export function amountInEnglish(amount: string): string {
  const [unit, english] = UNITS.find(([words]) => words.test(amount)) ?? [];
  return unit
    ? `${amount.replace(unit, '').trim()} ${english}`
    : /\d$/.test(amount)
      ? `${amount} pcs`
      : amount;
}

/** What can be promised about time: "7 天出样，30 天交货"; '' when nothing is known. */
export const timesOf = ({ figures: { sampleDays, leadDays } }: Trade, between = '，'): string =>
  [sampleDays && `${sampleDays} 天出样`, leadDays && `${leadDays} 天交货`].filter(Boolean).join(between);

/** The same in a mail. */
export function timesInEnglish({ figures: { sampleDays, leadDays } }: Trade): string {
  const days = leadDays?.replace(/[至到~]/, '–');
  if (sampleDays && days)
    return `Samples leave within ${sampleDays} days, mass production takes ${days} days.`;
  if (sampleDays) return `Samples leave within ${sampleDays} days.`;
  return days ? `Mass production takes ${days} days.` : 'Samples and a price list can leave this week.';
}

/** "CE 与 RoHS 齐全"; '' when none is known. */
export const certificatesOf = ({ certificates: { held } }: Trade): string =>
  held.length ? `${held.slice(0, 2).join(' 与 ')} 齐全` : '';
export const certificatesInEnglish = ({ certificates: { held } }: Trade): string =>
  held.length ? ` ${held.slice(0, 3).join(held.length > 2 ? ', ' : ' and ')} files are included.` : '';

/** Why somebody should buy there. */
export const strengthsOf = (trade: Trade): string =>
  [timesOf(trade), certificatesOf(trade)].filter(Boolean).join('，') || `专做${trade.goods[0].name}`;
