import { countOf } from '../../edit-requests/read-request';
import { answerQuestions, promiseAnswers, questionsIn } from '../../outreach/texts/buyer-questions';
import { factsInEnglish, signatureOf } from '../../outreach/texts/facts';
import { addSentence } from '../../outreach/texts/plan-mails';
import { answerTo } from '../../outreach/texts/replies';
import { fill } from '../../outreach/texts/sentence';
import { describeUnknown, readWishes } from '../../outreach/texts/wishes';
import { RECEIVED_MAIL } from '../../trade/company-facts';
import { isPlural } from '../../trade/agreement';
import { englishName, isLatin } from '../../trade/goods';
import { amountInEnglish } from '../../trade/sentences';
import { findOffer, findTopic, firstNameToGreet, isCompanyKnown } from './company';
import type { AnswerScript, ScriptInput } from './script';

const ENDING = 'Please let me know if you have any further questions.';

/** Thanks for an enquiry, and asks what the user must know next. `asked` and `open` are names of questions. */
function answerEnquiry(
  { text, trade: { facts } }: ScriptInput,
  goods: string,
  asked: string[],
  open: string[],
): string[] {
  // "20 tonnes of rice", but "500 lamps".
  const isCounted = isPlural(goods) && !/(?:supplies|products|goods)$/.test(goods);
  const amount = amountInEnglish(facts.amount ?? '')
    ?.replace(/$/, ' of')
    .replace(isCounted ? / (?:pcs|units?) of$/ : '', '');
  const samples = countOf(text, '[个件款套只台]?(?:免费)?样');
  const unknown = [!amount && 'quantity', !facts.term && 'delivery port'].filter(Boolean).join(' and ');
  const next = amount ? 'Shall I send you a pro forma invoice?' : 'Which quantity do you have in mind?';
  const questions = [
    open.includes('单价') ? unknown && `Which ${unknown} should I quote for?` : facts.price && next,
    asked.includes('样品') && `Where should we send the ${samples ? `${samples} ` : ''}samples?`,
  ].filter(Boolean);
  return [
    `Thank you for your ${amount ? `enquiry about ${amount}` : 'interest in our'} ${goods}.`,
    questions.join(' ') || ENDING,
  ];
}

/** "回复 Anna：", "帮我写一封回信". */
const REQUEST =
  /^.*(?:回复|[答回]复?[他她]|答复|[回来]信|回(?:封|一下|买家|客户|.*信)|写|询盘)[^：:]*(?:[：:]|$)/;
const SIGNED =
  /(?:[Rr]egards|[Ww]ishes|Thank(?:s| you)|[Ss]incerely|Cheers|Best|Saludos|Cordialement|BR)[,.!]?\s+(?!Regards|Wishes)(?:(?:Mrs?|Ms|Dr|Eng)\b\.? )?(\p{Lu}\p{Ll}+)/u;

/** The first name of the person who has written. */
function personToGreet(input: ScriptInput, pasted = '', sender = ''): string {
  const { text, lastMails, isReply } = input;
  const [, signed] = SIGNED.exec(pasted) ?? [];
  if (signed || /^(?:Hi|Hello|Dear)/.test(pasted)) return signed ?? 'there';
  // "他又问……" and further terms continue the last reply.
  const [, last] = /^<p>Hi ([^,]+),/.exec(lastMails.at(-1)?.full_text ?? '') ?? [];
  if (last && (isReply || text.includes(last) || /^[他她]/.test(text))) return last;
  // The contacts of a company that the user does not have are invented; nobody may be greeted by their names.
  const company = input.findCompany(findTopic(input).company.display_name);
  return company ? firstNameToGreet(company, `${text} ${sender}`) : 'there';
}

/** Answers a buyer's mail with what the user says or has said before. Other answers are promised for later. */
export const replyMail: AnswerScript = (reply, input) => {
  const { trade, text } = input;
  const received = input.findReply?.(isCompanyKnown(input) ? findTopic(input).company : undefined);
  const about = received ? { ...input, lastCompany: received.company } : input;
  const { company, product } = findOffer(about);
  const goods = englishName(product, trade.englishNames);
  const told = questionsIn(text, trade);
  const pasted = RECEIVED_MAIL.exec(text)?.[0];
  const enquiry = pasted ?? (told.length ? '' : (received?.text ?? ''));
  const questions = told.length ? told : questionsIn(enquiry, trade);
  const { answers, open, rest } = answerQuestions(questions, text, trade);
  const said = rest.map((clause) => clause.replace(REQUEST, '')).filter(Boolean);
  reply.step(
    '查看往来邮件',
    input.findCompany(company.display_name) ? [`公司：${company.display_name}`] : [],
  );
  if (!enquiry && !told.length && !said.length) {
    reply
      .endSteps()
      .say(
        '他信里写了什么？把邮件贴过来，或者告诉我他问什么、你怎么答，例如“他问价格和交期，12 美元一个，30 天”。',
      );
    return {};
  }

  const wishes = readWishes(said, trade);
  const names = open.map(({ chinese }) => chinese);
  const lines =
    answerTo(enquiry)?.map(([english]) => english) ??
    answerEnquiry(
      input,
      goods,
      questions.map(({ chinese }) => chinese),
      names,
    );
  const [thanks = '', ...others] = lines.filter(isLatin).map((line) => fill(line, { goods }));
  const facts = factsInEnglish(lines.filter((line) => !isLatin(line)).join(), trade);
  const body = [...new Set([thanks, ...answers, ...wishes.sentences, ...facts])].reduce<string[]>(
    (all, one) => addSentence(all, one, goods),
    [],
  );
  const mail = [
    `Hi ${personToGreet(about, pasted, received?.person)},`,
    [...body, promiseAnswers(open)].join(' ').trim(),
    others.join(' '),
    `Best regards,\n${signatureOf(trade)}`,
  ];
  const hint = names.length
    ? `对方还在等这几点的答案，信里先说稍后答复：${names.join('、')}。直接告诉我就行，例如“USD 12 FOB 宁波，30 天，可以贴牌”，我写进回复里。`
    : '发送前请核对价格和交期。';
  reply
    .step('撰写回复')
    .endSteps()
    .say(
      `可以这样回复：\n\n${mail.filter(Boolean).join('\n\n').replaceAll(/^/gm, '> ')}${describeUnknown(wishes)}\n\n${hint}`,
    );
  return { intent: ['outreach_email'] };
};
