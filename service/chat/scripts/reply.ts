import { answerQuestions, answerWith, questionsIn } from '../../outreach/texts/buyer-questions';
import { askForNames, missingInSignature, signatureOf } from '../../outreach/texts/facts';
import { quoteMail, REPLY_HEADING } from '../../outreach/texts/quoted-mail';
import { editMailBy } from '../../outreach/texts/edit-mail';
import type { MailDraft } from '../../outreach/texts/mail-edit';
import { paragraphOf } from '../../outreach/texts/mail-paragraphs';
import { openingFor } from '../../outreach/texts/replies';
import { describeUnknown } from '../../outreach/texts/wishes';
import { isPlural } from '../../trade/agreement';
import { ownClauses, RECEIVED_MAIL, SIGNED } from '../../trade/company-facts';
import type { Trade } from '../../trade/example';
import { questionFor } from '../../trade/english-names';
import { englishName, UNNAMED } from '../../trade/goods';
import { findOffer, findTopic, firstNameToGreet, isCompanyKnown } from './company';
import type { AnswerScript, ScriptInput } from './script';
import { says, wordingOf } from './wordings';

const signerOf = (mail: string): string | undefined => {
  const { below, beside, last } = SIGNED.exec(mail)?.groups ?? {};
  return below ?? beside ?? last;
};
export function personIn(text: string): string {
  const [, answered = '', asking = answered] =
    wordingOf('corrects name').exec(text) ?? wordingOf('names person').exec(text) ?? [];
  return asking;
}

/** The first name in the latest mail; '' without one. */
export const greetedLast = (mails: readonly MailDraft[]): string =>
  /^<p>Hi ([^,]+),/.exec(mails.at(-1)?.full_text ?? '')?.[1] ?? '';

/** The first name of the person who has written. */
function personToGreet(input: ScriptInput, pasted: string, sender: string): string {
  const { text, lastMails, completes } = input;
  const { company } = findTopic(input);
  const asking = personIn(text);
  if (says('corrects name', text)) return asking;
  if (pasted) return signerOf(pasted) ?? 'there';
  // The company may be named like the person if the user does not have it.
  const isFirm =
    input.findCompany(company.display_name) ??
    /\S+ \S+ \S+|\b(?:GmbH|Ltd|Inc|Co)\b/.test(company.display_name);
  if (asking && !(isFirm && company.display_name.startsWith(asking))) return asking;
  // "他又问……" and further terms continue the last reply.
  const last = greetedLast(lastMails);
  if (last && (completes || /^(?:[他她]|客户|对方|买家)/.test(text))) return last;
  if (sender) return sender.split(' ')[0]!;
  // The contacts of a company that the user does not have are invented; nobody may be greeted by their names.
  const isNamed = asking || /第.{1,2}家/.test(text);
  const known = isNamed && input.findCompany(company.display_name);
  return known ? firstNameToGreet(known, text) : 'there';
}

const LATER = 'I will get back to you shortly with further details.';

/** Answers a buyer's mail with what the user says or has said before. If he says nothing, other answers are promised for later. */
export const replyMail: AnswerScript = (reply, input) => {
  const { text } = input;
  const trade: Trade = input.trade.isExample
    ? { ...input.trade, goods: [{ ...input.trade.goods[0], english: UNNAMED }], englishNames: [] }
    : input.trade;
  const latest = input.findReply?.(isCompanyKnown(input) ? findTopic(input).company : undefined);
  const asking = personIn(text);
  // "回复 Budi" is not about Victor's mail.
  const received = latest && `${latest.person} ${latest.company}`.includes(asking) ? latest : undefined;
  const about = received ? { ...input, lastCompany: received.company } : input;
  const { company, product } = findOffer({ ...about, trade });
  const goods = trade.isExample ? UNNAMED : englishName(product, trade.englishNames);
  const told = questionsIn(text, trade);
  const pasted = RECEIVED_MAIL.exec(text)?.[0] ?? '';
  const enquiry =
    pasted || (told.length || !received || input.hasAnswered?.(received.person) ? '' : received.text);
  const questions = told.length ? told : questionsIn(enquiry, trade);
  // What the user adds to a reply changes nothing else in it.
  const shown = input.completes && input.followsReply ? input.lastMails.at(-1) : undefined;
  const said = answerQuestions(questions, shown ? input.requests[0]! : text, trade);
  const typedFor = ({ chinese }: (typeof questions)[number]) => input.told?.[questionFor(chinese)] ?? '';
  const later = (shown ? [] : [...said.open, ...said.unclear.filter(typedFor)]).map((question) =>
    answerWith(typedFor(question), question, trade),
  );
  const sentences = [said, ...later]
    .flatMap((one) => one.sentences)
    .flatMap((one) => one.split(/(?<=[.?!]) (?=[A-Z])/))
    .toSorted((one, other) => Number(one.endsWith('?')) - Number(other.endsWith('?')));
  const unknown = [said, ...later].flatMap((one) => one.unknown);
  const open = later.flatMap((one) => one.open);
  reply.step(
    '查看往来邮件',
    input.findCompany(company.display_name) ? [`公司：${company.display_name}`] : [],
  );
  if (!sentences.length && !unknown.length && !open.length && !enquiry) {
    reply
      .endSteps()
      .say(
        '他信里写了什么？把邮件贴过来，或者告诉我他问什么、你怎么答，例如“他问价格和交期，12 美元一个，30 天”。',
      );
    return {};
  }

  const buyersWords = ownClauses(text).reduce((rest, clause) => rest.replace(clause, ''), text) + enquiry;
  // "跟客户说样品做好了" answers nothing.
  const opening =
    /回/.test(text) || /\p{L}{2}/u.test(buyersWords) ? openingFor(buyersWords) : 'I hope you are doing well.';
  const subject = `Our ${goods} `;
  // Sentences stay in the user's order; the goods are named once.
  const isRepeated = (one: string) =>
    opening.includes(' sorry ') && /^We are (?:very )?sorry[^,]*\.$/.test(one);
  const body = [opening, ...new Set(sentences.filter((one) => !isRepeated(one)))].map((one, at, all) =>
    all[at - 1]?.startsWith(subject) ? one.replace(subject, isPlural(goods) ? 'They ' : 'It ') : one,
  );
  const person = personToGreet(about, pasted, enquiry && !pasted ? received!.person : '');
  const mail = [
    `Hi ${person},`,
    [...body, ...open.slice(0, 1).map(() => LATER)].join(' '),
    'Please let me know if there is anything else.',
    `Best regards,\n${signatureOf(trade)}`,
  ];
  const before = shown?.full_text
    .replace(/(?<=^<p>Hi ).+?(?=,)/, person)
    .replace(answerQuestions(questions, text, trade).open.length ? '' : ` ${LATER}`, '');
  const full_text = before ?? mail.map((one) => paragraphOf(one).html).join('');
  const added = shown ? said.said.map((one) => `加上：${one}`) : [];
  const edited = editMailBy({ subject: '', full_text }, added, { trade, translate: String });
  const parts = [
    REPLY_HEADING,
    quoteMail(edited.mail),
    describeUnknown(unknown),
    '发送前请核对价格和交期。',
    ...askForNames(input.trade),
  ];
  reply.step('撰写回复').endSteps().say(parts.filter(Boolean).join('\n\n'));
  return {
    intent: ['outreach_email'],
    untranslated: [
      ...unknown,
      ...open.map(({ chinese }) => questionFor(chinese)),
      ...missingInSignature(trade),
    ],
  };
};
