import { sectionsOf } from '../chat/knowledge/entries';
import { Examples, withoutDetails } from '../chat/knowledge/similarity';
import claims from '../trade/claims.txt?raw';
import { goodsAtEnd } from '../trade/words';
import lines from './asides.txt?raw';

/** What mails say: "底座(加重/加宽)" is one example. */
const CONTENTS = claims
  .replaceAll(/[|\t].*/g, '')
  .replaceAll(/\((.*?)\/.*?\)/g, '$1')
  .replaceAll(/\{\w+\}/g, '○');
let examples: Examples<{ name: string; questions: string[] }> | undefined;
const getExamples = () =>
  (examples ??= new Examples(
    [['mail', ...CONTENTS.split('\n')], ...sectionsOf(lines)].map(([name = '', ...questions]) => ({
      name,
      questions,
    })),
  ));

const PERSON = /\p{Lu}\p{Ll}+(?!\p{L})(?: (?:\p{Ll}+ |& )?\p{Lu}[\p{L}.]*)*(?:,? (?:Ltd|Inc)\.?)?/gu;
/**
 * Tells what users say to the assistant alone from what a mail should say: "request" for "改一下", "recipient" for "发给德国的经销商",
 * "remark" for "他还没买", '' for the rest. `asides.txt` has examples. Clauses that are less `likely` an aside are for the mail.
 */
export function asideIn(clause: string, likely = 1): string {
  const all = getExamples();
  const goods = goodsAtEnd(clause.replace(/的$/, ''));
  const named = withoutDetails(clause.replace(goods || '\n', '○').replaceAll(PERSON, '@'));
  const plain = named.replaceAll(/\d[\d.,]*/g, '#');
  const [content = 0, contents = 0, ...scores] = all.rate(plain);
  const best = Math.max(...scores, content + likely, contents + likely);
  const { name } = all.entryWith(plain) ?? all.entries[scores.indexOf(best) + 2]!;
  return name === 'mail' ? '' : name;
}
