import chapters from './tariff-chapters.txt?raw';

/** What the first two digits of a tariff code stand for; 77 is not in use. */
const CHAPTERS = chapters.trim().split(/[|\n]/);

/** What a tariff code in a text stands for; '' without a code. */
export function explainTariffCode(text: string): string {
  const [code = '', chapter] = /(?<!\d)(\d\d)\d\d(?:\.?\d\d){0,3}(?!\d| ?年)/.exec(text) ?? [];
  const name = CHAPTERS[Number(chapter) - 1];
  return name ? `**${code}** 在第 ${chapter} 章：${name}。` : '';
}
