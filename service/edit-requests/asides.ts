import { Examples, withoutDetails } from '../chat/knowledge/similarity';
import claims from '../trade/claims.txt?raw';
import { goodsAtEnd } from '../trade/words';
import lines from './asides.txt?raw';

/** What a clause of a request is if no mail should say it: `asides.txt` has examples. */
const ASIDES = ['request', 'recipient', 'sender', 'remark', 'change'] as const;
type Aside = (typeof ASIDES)[number];
const readExamples = (name: string, text: string) => ({
  area: '',
  name,
  answer: '',
  questions: text.trim().split('\n'),
});
/** What mails say: "底座(加重/加宽)" is one example. */
const CONTENTS = claims
  .replaceAll(/[|\t].*/g, '')
  .replaceAll(/\((.*?)\/.*?\)/g, '$1')
  .replaceAll(/\{\w+\}/g, '○');
let examples: Examples | undefined;
const getExamples = () =>
  (examples ??= new Examples([
    readExamples('', CONTENTS),
    ...lines
      .split(/^## /m)
      .slice(1)
      .map((section) => readExamples(/^.+/.exec(section)![0], section.replace(/.+/, ''))),
  ]));

const PERSON = /\p{Lu}\p{Ll}+(?!\p{L})(?: (?:\p{Ll}+ |& )?\p{Lu}[\p{L}.]*)*(?:,? (?:Ltd|Inc)\.?)?/gu;
/** Clauses that are less likely an aside are for the mail. */
const LIKELY = 1;
/** Tells what users say to the assistant alone from what a mail should say: "改一下", "发给德国的经销商", "他还没买". */
export function asideIn(clause: string, likely = LIKELY): Aside | undefined {
  const all = getExamples();
  const goods = goodsAtEnd(clause.replace(/的$/, ''));
  const plain = withoutDetails(clause.replace(goods || '\n', '○').replaceAll(PERSON, '@')).replaceAll(
    /\d[\d.,]*/g,
    '#',
  );
  const [content, contents, ...scores] = all.rate(plain);
  const best = Math.max(...scores);
  const isAside = best > Math.max(content!, contents!) + likely;
  const meant = all.entryWith(plain) ?? all.entries[isAside ? scores.indexOf(best) + 2 : 0]!;
  return ASIDES.find((name) => name === meant.name);
}
