import { patternOf } from '../edit-requests/patterns';
import { onlyKnown } from '../outreach/texts/sentence';
import { wordingOf } from '../chat/scripts/wordings';
import type { CompanyFacts } from './company-facts';
import businesses from './businesses.txt?raw';
import { readPinyin } from './pinyin';
import { cityIn, cityInEnglish } from './places';
import { read, translateGoods } from './words';

/** Surnames that are read differently than the same characters elsewhere. */
const SURNAMES: Readonly<Record<string, string>> = Object.fromEntries(
  '单 Shan|曾 Zeng|仇 Qiu|解 Xie|查 Zha|区 Ou|翟 Zhai|覃 Qin'.split('|').map((line) => line.split(' ')),
);
const SURNAME = patternOf('surname');
const LATIN_NAME = /^[A-Z][a-z]+(?: [A-Z][A-Za-z.-]*)*$/;

/** A person's name as foreigners write it: "Yutong Chen" for "陈雨桐"; undefined if the text is no such name. */
export function personInEnglish(name: string): string | undefined {
  if (LATIN_NAME.test(name)) return name;
  const [surname] = SURNAME.exec(name) ?? [];
  return surname && `${readPinyin(name.slice(surname.length))} ${surnameInEnglish(surname)}`;
}
const surnameInEnglish = (surname: string): string => SURNAMES[surname] ?? readPinyin(surname);

export const FIRM = wordingOf('firm');

const NAME = patternOf('name');
const CHINESE_NAME = patternOf('chinese name');
const CALLED = patternOf('called');

/** Without the names that a user tells of himself and his company, which are no customer's. */
export const withoutOwnNames = (text: string): string =>
  text.replaceAll(new RegExp(`${NAME.source}|${LATIN_NAME.source.slice(1, -1)}\\s*就?是我`, 'g'), '');
/** The name with which a request signs mails. */
export const nameSignedIn = (clause: string): string | undefined =>
  NAME.exec(clause)?.[1] ?? personInEnglish(CHINESE_NAME.exec(clause)?.[1] ?? '');

/** Whether a clause only tells how someone is called. */
export const namesPerson = (clause: string): boolean =>
  [NAME, CHINESE_NAME, CALLED].some((words) => words.test(clause));

/** Reads how the user and his company are called in English: "我姓孙，孙丽华", "我叫梁晓彤，英文名Tina". The latest clause comes last. */
export function readNames(clauses: readonly string[]): Pick<CompanyFacts, 'contact' | 'english'> {
  let [english, own, first, surname] = ['', '', '', ''];
  for (const [at, clause] of clauses.entries()) {
    const [words = '', latin] = NAME.exec(clause) ?? [];
    const isSigned = /署名|落款|签名/.test(clause);
    const called = CALLED.exec(clauses[at - 1] ?? '')?.[1];
    const chinese = personInEnglish(
      called && clause.startsWith(called) ? clause : (CHINESE_NAME.exec(clause)?.[1] ?? ''),
    );
    if (latin && (/[司厂业].*[A-Z]/.test(words) || FIRM.test(latin))) english = latin;
    else if (latin) [first, surname] = [latin, isSigned ? '' : surname];
    else if (chinese) [own, first, surname] = [chinese, isSigned ? '' : first, chinese.split(' ')[1]!];
    else surname = surnameInEnglish(CALLED.exec(clause)?.[1] ?? '') || surname;
  }
  const contact = first && !first.includes(' ') ? `${first} ${surname}`.trim() : first || own;
  return onlyKnown({ contact, english });
}

/** The last words of company names. */
const BUSINESSES = read(businesses);
const businessAtEnd = (name: string): string =>
  [...BUSINESSES.keys()].filter((words) => name.endsWith(words)).toSorted((a, b) => b.length - a.length)[0] ??
  '';

const PROVINCE = wordingOf('province');
const FORM = String.raw`((?:股份|有限)*公司|集团|(?<!工)厂|(?=[的，,。\s]|$))`;
const NAMED = [
  // "公司叫固力胶业", "厂在安平，叫金盾丝网"
  String.raw`(?:(?:公司|厂子?)(?:(?:名字?|全称)?(?:就?叫做?|[：:])|全称是?)\s*|(?<=^|[，,\s])叫)((?![小老])\p{sc=Han}{2,14}?)${FORM}`,
  // "南通棉朵纺织有限公司", "东莞恒卷机械", "我是宏泰电缆的小周", but not "惠州的乐器厂"
  String.raw`(?:^|[我是在和，,：:\s])((?![给为跟向供])(?:(?![的是做在叫])\p{sc=Han}){4,14}?)${FORM}`,
].map((words) => new RegExp(words, 'gu'));
/** The Chinese name of a company in a text, without its province; '' if there is none. */
export function companyNameIn(typed: string): string {
  const text = typed.replace(PROVINCE, '').replace(/(?<=^|[，,\s])公司(?=\p{sc=Han}{4,}公司)/u, '');
  const [called = [], others = []] = NAMED.map((words, at) =>
    Array.from(text.matchAll(words), ({ 1: name = '', 2: form = '', index }) =>
      // Later, "独立纸包装" is no name.
      !at || form || (index < 12 && businessAtEnd(name)) ? name + form : '',
    ),
  );
  return (
    called.find((name) => !personInEnglish(name)) ??
    others.find((name) => name.endsWith('有限公司') || companyNameInEnglish(name)) ??
    ''
  );
}

const NO_BRAND = wordingOf('no brand');
/** A company's name as Chinese companies write it in English: "Nantong Mianduo Textile Co., Ltd."; '' if unclear. */
export function companyNameInEnglish(chinese: string): string {
  const name = chinese.replace(/(?:股份|有限)*公司$|集团$|厂$/, '');
  const city = cityIn(name.slice(0, 3));
  const inCity = name.slice(city.length).replace(/^市/, '');
  // "佛山顺德金悦五金"
  const town = cityIn(inCity.slice(0, 2));
  const rest = inCity.slice(town.length).replace(/^[市区县镇]/, '');
  // "合肥光伏组件厂"
  if (translateGoods(rest)) return '';
  // Most brands have two characters: "蜂源" in "蜂源养蜂用品".
  const goods = translateGoods(rest.slice(2));
  const business = businessAtEnd(rest);
  const brand = goods ? rest.slice(0, 2) : rest.slice(0, -business.length || undefined);
  const line =
    BUSINESSES.get(goods ? rest.slice(2) : business) ??
    goods?.replaceAll(/(?<!’|')\b\p{Ll}/gu, (first) => first.toUpperCase());
  // Without a city, "不锈钢制品" may be goods.
  const isClear =
    brand.length < 4 &&
    !translateGoods(brand) &&
    (city || (line && !translateGoods(name) && !NO_BRAND.test(brand)));
  if (!isClear || !brand) return '';
  const place = [city, town].filter(Boolean).map(cityInEnglish);
  // "沧州铁骏", but not "佛山瓷砖厂"
  if (!line) return rest.length === 2 && !translateGoods(rest) ? [...place, readPinyin(rest)].join(' ') : '';
  return [...place, readPinyin(brand), line, chinese.endsWith('厂') ? 'Factory' : 'Co., Ltd.'].join(' ');
}
