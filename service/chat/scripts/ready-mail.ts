import { clausesOf, contentOf } from '../../edit-requests/read-request';
import { missingInSignature, signatureOf } from '../../outreach/texts/facts';
import { describeUnknown, readWishes } from '../../outreach/texts/wishes';
import { isLatin } from '../../trade/goods';
import { namesIn } from '../../trade/other-names';
import { firstNameToGreet } from './company';
import { personIn } from './reply';
import type { AnswerScript, ScriptInput } from './script';

const numbersIn = (words: string): number[] =>
  (words.replaceAll(',', '').match(/\d+(?:\.\d+)?/g) ?? []).map(Number);
/** What users write in Chinese for the gaps of a mail: "1月15号", "8400美金", "5%". */
const VALUES: readonly (readonly [gap: RegExp, words: RegExp, write: (words: string) => string])[] = [
  [
    /(?:date|day)\]/,
    /\d+月\d+[号日]?/g,
    (words) => namesIn(words.replace(/\d$/, '$&号'))(['{date}'], [])?.['date'] ?? words,
  ],
  [
    /amount/,
    /(?:USD|\$)\s*\d[\d,.]*|\d[\d,.]*\s*(?:美[元金]|刀|USD)|^\d[\d,.]*$/g,
    (words) => `USD ${numbersIn(words)[0]?.toLocaleString('en-US')}`,
  ],
  [/percent|%/, /\d[\d.]*%/g, String],
];
/** What a text says for a gap. Of several gaps of a kind, the first value belongs to the first; too many values say nothing. */
function valueIn(text: string, gap: string, gaps: readonly string[] = [gap]): string | undefined {
  const [names = /(?!)/, words = /(?!)/g, write = String] = VALUES.find(([kind]) => kind.test(gap)) ?? [];
  const found = text.match(words) ?? [];
  const similar = gaps.filter((one) => names.test(one));
  const value = found.length <= similar.length ? found[similar.indexOf(gap)] : undefined;
  return value && write(value);
}

/** The id of the form that asks for the gaps of a mail: "mail:礼貌催款信". */
const FORM = 'mail:';
/** The ready-made mail for which a form has asked; undefined for other questions. */
export const readFormOfMail = (id: unknown): string | undefined =>
  String(id).startsWith(FORM) ? String(id).slice(FORM.length) : undefined;
/** The field for what the mail should say besides. */
const MORE = '还要写上什么？用英文写，不填就不加';

/** The first name of the person to whom the user wants to write: named, of the company that he means, or greeted last. */
function personToGreet({ text, companies, lastMails }: ScriptInput): string {
  const [company, other] = companies;
  const [, last = ''] = /^<p>Hi ([^,]+),/.exec(lastMails.at(-1)?.full_text ?? '') ?? [];
  const named = personIn(text) || (company && !other ? firstNameToGreet(company, text) : '');
  return named || (/[他她]/.test(text) ? last : '');
}

/** Sends a ready-made mail. Its gaps, such as "[date]", are filled from the request, else the user fills them in a form. */
export const readyMail =
  (name: string, mail: string): AnswerScript =>
  (reply, input) => {
    const { text, entered, trade, askedInEnglish = [] } = input;
    const gaps = [...new Set(mail.match(/(?<=^>.*)\[[^\]]+\]/gm))];
    const valueOf = (gap: string) => {
      const typed = entered?.[gap] ?? '';
      return valueIn(typed, gap) ?? (isLatin(typed) ? typed : valueIn(text, gap, gaps));
    };
    const open = gaps.filter((gap) => !valueOf(gap));
    const names = missingInSignature(trade).filter((one) => !askedInEnglish.includes(one));
    /** The sentence around a gap, preferably not the subject. */
    const contextOf = (gap: string) =>
      mail
        .split(/\n|(?<=[.?!]) /)
        .findLast((sentence) => sentence.includes(gap))!
        .replace(/^> (?:- )?/, '');
    // Texts for nobody in particular need no signature.
    if ((open.length || (names.length && input.companies.length === 1)) && !entered) {
      reply
        .step('理解需求', ['邮件里还有空要填'])
        .askInForm(FORM + name, [
          ...names.map((one) => ({ id: one, question: one })),
          ...open.map((gap) => ({ id: gap, question: `“${contextOf(gap)}” ${gap} 写什么？` })),
          { id: MORE, question: MORE },
        ]);
      return {};
    }
    const person = personToGreet(input);
    // "顺便提一下新款二月份出来", "写封会后邮件，约他下周视频"
    const [, also = ''] = /(?:顺便|另外|同时|[，,](?=[约问请]))(.+)/s.exec(text) ?? [];
    const { sentences, unknown } = readWishes(also ? clausesOf(also).map(contentOf) : [], trade);
    const typed = entered?.[MORE] ?? '';
    const more = [...sentences, isLatin(typed) ? typed : ''].filter(Boolean).join(' ');
    reply
      .step('撰写邮件')
      .endSteps()
      .say(
        mail
          .replaceAll(/\[[^\]]+\]/g, (gap) => valueOf(gap) ?? gap)
          .replace(/^> (?:Hello|Hi),$/m, (greeting) => (person ? `> Hi ${person},` : greeting))
          .replace(/^(?=> Best regards,$)/m, more && `> ${more}\n>\n`)
          .replace(/(?<=^> Best regards,\n)> .+/m, signatureOf(trade).replaceAll(/^/gm, '> '))
          .concat(unknown.length ? `\n\n${describeUnknown(unknown)}` : ''),
      );
    return { intent: ['outreach_email'] };
  };
