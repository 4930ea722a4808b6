import { missingInSignature, signatureOf } from '../../outreach/texts/facts';
import { describeUnknown } from '../../outreach/texts/wishes';
import { polishNumbers } from '../../trade/claims';
import { isLatin } from '../../trade/goods';
import { companyNameIn } from '../../trade/names-in-english';
import { firstNameToGreet } from './company';
import { factTyped, gapsIn, writeLetter } from './letter';
import { fieldFor } from './offer';
import { greetedLast, personIn } from './reply';
import type { AnswerScript, ScriptInput } from './script';
import { says } from './wordings';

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
  const named = personIn(text) || (company && !other ? firstNameToGreet(company, text) : '');
  return named || (/[他她]/.test(text) ? greetedLast(lastMails) : '');
}

/** What a request tells: only the sentence in "把“价格含运费”翻成英文". */
const contentsOf = (text: string): string =>
  says('translate', text) ? text.replace(/^.*?[“"](.+)[”"].*$|^[^：:，,]*[：:，,]/s, '$1') : text;

/** Sends a ready-made mail with what the request tells. The user fills the other gaps, such as "[date]", in a form. */
export const readyMail =
  (name: string, mail: string): AnswerScript =>
  (reply, input) => {
    const { text, entered = {}, trade, askedInEnglish = [] } = input;
    const person = personToGreet(input);
    const typed = Object.fromEntries(
      gapsIn(mail).flatMap((gap) => {
        const words = entered[gap]?.replace(/\.$/, '') ?? '';
        const fact = words && (factTyped(words, gap) ?? (isLatin(words) ? words : ''));
        return fact ? [[gap, fact]] : [];
      }),
    );
    const told = contentsOf(text).replace(person, '').replace(companyNameIn(text), '');
    const { letter, facts, unknown } = writeLetter(mail, told, trade, typed);
    const open = gapsIn(letter).filter((gap) => !facts[gap]);
    // Texts for nobody in particular need no signature.
    const isSigned = letter.includes('> Best regards');
    const names = isSigned ? missingInSignature(trade).filter((one) => !askedInEnglish.includes(one)) : [];
    /** The sentence around a gap, preferably not the subject. */
    const contextOf = (gap: string) =>
      letter
        .split(/\n|(?<=[.?!]) /)
        .findLast((sentence) => sentence.includes(`[${gap}]`))!
        .replace(/^> (?:- )?/, '');
    if ((open.length || (names.length && input.companies.length === 1)) && !input.entered) {
      reply
        .step('理解需求', ['邮件里还有空要填'])
        .askInForm(FORM + name, [
          ...names.map(fieldFor),
          ...open.map((gap) => ({ id: gap, question: `“${contextOf(gap)}” [${gap}] 写什么？` })),
          ...unknown.map(fieldFor),
          { id: MORE, question: MORE },
        ]);
      return {};
    }
    const lacksWords = unknown.length && letter.includes('> ') && /\[more\]|Best regards/.test(mail);
    const more = [letter.includes('[more]') ? '' : facts['more'], typed[MORE]].filter(Boolean).join(' ');
    reply
      .step('撰写邮件')
      .endSteps()
      .say(
        polishNumbers(letter.replaceAll(/\[([^\]]+)\]/g, (gap, one: string) => facts[one] ?? gap))
          .replaceAll(/(?<=\S) +$|(?<=\S ) +/gm, '')
          .replace(/^> (?:Hello|Hi),$/m, (greeting) => (person ? `> Hi ${person},` : greeting))
          .replace(/^(?=> Best regards,$)/m, more && `> ${more}\n>\n`)
          .replace(/(?<=^> Best regards,\n)> .+/m, signatureOf(trade).replaceAll(/^/gm, '> '))
          .concat(lacksWords ? `\n\n${describeUnknown(unknown)}` : ''),
      );
    return { intent: ['outreach_email'] };
  };
