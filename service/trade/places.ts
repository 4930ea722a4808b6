import { rowsOf } from '../outreach/texts/sentence';
import { readPinyin } from './pinyin';
import places from './places.txt?raw';

/** Cities, provinces and ports in English. Those without an English name are written in Pinyin. */
const CITIES = new Map(rowsOf(places).map(([name = '', english = readPinyin(name)]) => [name, english]));
const endIn = (text: string, name: string): number => text.indexOf(name) + name.length;
/** The most specific known city in a text: "宁波" in "浙江宁波", "马鞍山", not "鞍山"; '' when none is known. */
export const cityIn = (text: string): string =>
  [...CITIES.keys()]
    .filter((name) => text.includes(name))
    .toSorted((a, b) => endIn(text, b) - endIn(text, a) || b.length - a.length)[0] ?? '';

export const cityInEnglish = (text: string): string | undefined => CITIES.get(cityIn(text));

const TERMS = 'EXW|FCA|FOB|CFR|CIF|CPT|CIP|DAP|DDP';
export const DELIVERY_TERM = new RegExp(
  String.raw`(${TERMS})\s*([A-Z][a-z]+(?: [A-Z][a-z]+)?|\p{sc=Han}{2,5})`,
  'u',
);
/** A delivery term with its place in English: "FOB Ningbo" for "FOB 宁波" and "宁波 FOB". */
export function deliveryTermIn(text: string): string | undefined {
  const [, term, place = ''] = DELIVERY_TERM.exec(text) ?? [];
  const port = /^[A-Z]/.test(place) ? place : cityInEnglish(place);
  if (port) return `${term} ${port}`;
  const [, before = '', after] = new RegExp(String.raw`(\p{sc=Han}{2,4})\s*(${TERMS})`, 'u').exec(text) ?? [];
  return cityInEnglish(before) && `${after} ${cityInEnglish(before)}`;
}
