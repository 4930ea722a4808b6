import type { ChatInterrupt } from '@/conversation/types';
import { findMarkets } from '../../prospects/markets';
import { answersIn, tellsBuyer } from '../../outreach/texts/buyer-questions';
import { RECEIVED_MAIL } from '../../trade/company-facts';
import { readEnglishQuestion } from '../../trade/english-names';
import { enteredIn } from '../answer/interrupts';
import { Reply } from '../answer/reply';
import { answerFollowUp, answerQuestion, isQuestion, isReadyMail, isRemark } from './answer-question';
import { afterCheckApproval, backgroundCheck } from './background-check';
import {
  analyseCompany,
  assessTradeRisk,
  customsRecords,
  listCompetitors,
  predictNextPurchase,
} from './company-work';
import { afterContactsApproval, findContacts } from './contacts';
import { compareCompanies, isTold } from './describe-list';
import { findBuyers } from './find-buyers';
import { readFollowUp } from './follow-up';
import { outreachMail } from './mail';
import { replyMail } from './reply';
import { writeHandbook, writeReport } from './reports';
import { changeMail } from './mail-change';
import { completeMail, DECLINED, lacksCompany, offer, preview, type Option, type Work } from './offer';
import { asksWhatIsTold } from './own-facts';
import { askForDetails } from './questions';
import { failingAnswer, longAnswer, withdrawnAnswer } from './rare-answers';
import { readFormOfMail } from './ready-mail';
import { countIn, marketsIn } from './search';
import type { AnsweredInput, AnswerScript, ScriptInput } from './script';
import { asksForMail, INTRODUCTION, QUESTION, tellsNames } from './evidence';
import { FOUND_COMPANIES, isTopic, OWN_DATA, understand } from './understand';
import { says, wordingOf } from './wordings';

/** All work that a text can request. Whatever charges points is offered with its price first (`offer.ts`). */
export const WORK = {
  buyers: { label: '找客户', script: findBuyers },
  contacts: { label: '找联系人', script: findContacts, needs: 'companies' },
  check: { label: '做背景调查', script: backgroundCheck, needs: 'company' },
  customs: { label: '查海关数据', script: customsRecords, needs: 'company' },
  analysis: { label: '分析公司', script: analyseCompany, needs: 'company' },
  competitors: { label: '分析竞争对手', script: listCompetitors, needs: 'company' },
  risk: { label: '评估交易风险', script: assessTradeRisk, needs: 'company' },
  rhythm: { label: '预测采购时间', script: predictNextPurchase, needs: 'company' },
  compare: { label: '对比这些公司', script: compareCompanies, needs: 'companies' },
  report: { label: '写市场报告', script: writeReport },
  mail: { label: '写开发信', script: outreachMail },
  reply: { label: '写回复', script: replyMail },
  plan: { label: '改邮件', script: changeMail },
  ask: { label: '先选市场', script: askForDetails },
  failure: { label: '测试报错', script: failingAnswer },
  withdrawal: { label: '测试违规', script: withdrawnAnswer },
  handbook: { label: '写市场全书', script: writeHandbook },
  guide: { label: '写指南', script: longAnswer },
} satisfies Record<string, Work>;
type WorkName = keyof typeof WORK;
const isWork = (value: unknown): value is WorkName => Object.hasOwn(WORK, String(value));

/** Whether a text has a buyer's mail, alone or with the user's answers, or tells both: "客户问交期，跟他说要推迟". */
function answersBuyer(text: string): boolean {
  const mail = RECEIVED_MAIL.exec(text)?.[0] ?? '';
  const rest = text.replace(mail, '').replace(wordingOf('asks how'), '');
  if (mail && !rest.trim()) return mail.length > 100 || /\?|\b(?:please|kindly|your)\b/i.test(mail);
  const asksForText = () =>
    asksForMail(text) || (/写|道歉|通知/.test(text) && isReadyMail(understand(text).meanings[0] ?? ''));
  if (says('own question', rest) || (mail ? says('no answer', rest) : asksForText())) return false;
  if (mail || says('told', text)) return answersIn(text).length > 0;
  return says('buyer wants', text) && !understand(text).isKnown && tellsBuyer(text);
}

/** The letter in `mails.md` that says only what the request tells. */
const GENERAL_LETTER = '给客户写信';
/** Work that tells more than the records of companies. */
const OFFERED_BELOW = /^(?:analysis|check|customs)$/;

/** The work and questions that a text may mean, the likeliest first. `input` tells what the chat has already found. */
export function meaningsOf(text: string, input?: ScriptInput): string[] {
  const rare = ['failure', 'withdrawal', 'handbook', 'guide'].find((name) => says(name, text));
  if (rare) return [rare];
  if (input?.completes) return [input.completes];
  if (input && asksWhatIsTold(text, input.trade)) return [OWN_DATA];
  if (answersBuyer(text)) return ['reply'];
  // "他说要跟合伙人商量" has a text of its own.
  const isNext =
    input?.followsReply &&
    says('buyer wants', text) &&
    !isReadyMail(understand(text, true).meanings[0] ?? '');
  if ((isNext || says('buyer asks', text)) && !says('own question', text)) return ['reply'];
  const hasMail = Boolean(input?.lastMails.length);
  const further = readFollowUp(text, input?.previous, hasMail);
  if (further) return [further.topic];
  const { meanings, goods, isKnown } = understand(text, hasMail);
  const fitting = meanings.filter((meaning) =>
    isWork(meaning)
      ? !input || !lacksCompany(WORK[meaning], input)
      : meaning !== FOUND_COMPANIES || input?.companies.length || meaning === meanings[0],
  );
  // "算了，换成意大利" continues the search elsewhere, "先10个吧" with another number, "要能打电话的" with a demand.
  const isBrief = input?.offered && text.length < 16 && !QUESTION.test(text);
  const isNewSearch = /换|改|先/.test(text) && (marketsIn(text).length || countIn(text));
  const demands = isBrief && /^(?:只?要|最好|不要|别)/.test(text);
  if (demands || ((isBrief || isRemark(fitting[0] ?? '')) && isNewSearch && input?.requests[1]))
    return ['buyers'];
  // `mails.md` has texts for many situations; the script answers only enquiries.
  const wantsText =
    /^(?:reply|mail)$/.test(fitting[0]!) ||
    (!isWork(fitting[0]) &&
      (/写|拟|回信|回复|帮我回|回他/.test(text) || (says('tells buyer', text) && !QUESTION.test(text))));
  const isLetter = says('letter', text) && (isTopic(fitting[0]) || says('to customer', text));
  const letter = isLetter && !isKnown ? GENERAL_LETTER : undefined;
  const ready = wantsText ? (fitting.find(isReadyMail) ?? letter) : undefined;
  if (ready) return [ready, ...fitting.filter((meaning) => meaning !== ready)];
  if (input && isTold(fitting, input))
    return [FOUND_COMPANIES, ...fitting.filter((meaning) => OFFERED_BELOW.test(meaning))];
  // All meanings need a company, but none is known. Goods then ask for buyers, with a country or "谁".
  if (!fitting.length && goods && (/^谁|[，,]谁|哪/.test(text) || findMarkets(text).length))
    return ['buyers'];
  return fitting.length ? fitting : meanings.slice(0, 1);
}

/** The script for the likeliest meaning of a text, for conversations in the past. */
export function chooseScript(text: string): AnswerScript {
  const [meaning = ''] = meaningsOf(text);
  return isWork(meaning) ? WORK[meaning].script : answerQuestion(meaning);
}

/** Buttons for some work and questions. */
const optionsFor = (meanings: readonly string[], input: ScriptInput): Option[] =>
  meanings.map((value) =>
    isWork(value) ? { value, ...preview(WORK[value], input) } : { value, label: value },
  );

/** Answers a text as its likeliest meaning, and names what else it may mean. If that is as likely, the user chooses. */
export const answerText: AnswerScript = (reply, input) => {
  if (answerBeside(reply, input, 'buyers', input.offered)) return {};
  const hasMail = input.lastMails.length > 0;
  const meanings = meaningsOf(input.text, input);
  const further = readFollowUp(input.text, input.previous, hasMail);
  if (further && further.topic === meanings[0]) return answerFollowUp(further)(reply, input);
  const { isUnclear, ...understood } = understand(input.text, hasMail);
  const requests = meanings.filter((one) => !isRemark(one));
  // "客户老是压价，烦死了" is rather a question than a remark.
  const [meaning = ''] = isUnclear && requests.length ? requests : meanings;
  const others = requests.filter((one) => one !== meaning && one !== INTRODUCTION);
  // The wording tells whether a text needs a reply, whatever its subject.
  const isGuess =
    understood.isGuess &&
    others.length > 0 &&
    meaning === understood.meanings[0] &&
    meaning !== 'reply' &&
    !isRemark(meaning);
  const [likely = ''] = isUnclear ? others : [];
  const choose = (message: string, choices: readonly string[]) => {
    const options = optionsFor(choices, input);
    reply.ask({ approval_scope: 'ask_user_question', allow_text_input: false, message, options });
  };

  if (isGuess || (isWork(meaning) && isQuestion(likely))) {
    reply.step('理解需求');
    const start = isGuess ? '这个我答不准，最接近的是下面这些。' : '你想要的是哪一个？';
    choose(`${start}都不是的话，换个说法再告诉我。`, [meaning, ...others]);
    return {};
  }
  if (isWork(meaning)) return offer(meaning, WORK[meaning], 0, optionsFor(others, input))(reply, input);
  const names = others.flatMap((one) =>
    isWork(one) ? WORK[one].label : isTopic(likely) && one === likely ? [] : one,
  );
  const result = answerQuestion(meaning, likely)(reply, input);
  // A question is answered even if some work is as likely.
  if (meaning === FOUND_COMPANIES ? OFFERED_BELOW.test(others[0] ?? '') : isTopic(meaning) && isWork(likely))
    choose('需要的话，我可以直接做：', others.slice(0, 1));
  else if (names.length && !reply.question)
    reply.say(`\n\n没答到点上的话，也可以对我说：${names.join('、')}。`);
  return result;
};

/** Answers a question that changes nothing of an open offer, and shows the offer again: "多少钱一个". */
function answerBeside(reply: Reply, input: ScriptInput, work: WorkName, open?: ChatInterrupt | null) {
  const again = new Reply(0, 0, input.time);
  if (open) offer(work, WORK[work])(again, input);
  const said = 'texts' in input ? String(input.texts) : input.text;
  const [text = ''] = [`${WORK[work].label}，${said}`, said].toSorted(
    (one, other) => understand(other).score - understand(one).score,
  );
  const { meanings, isGuess } = understand(text);
  const isNamed = tellsNames(said);
  const isAside = isNamed || (isTopic(meanings[0]) && !isGuess);
  if (!again.question || again.question.message !== open?.message || !isAside) return false;
  answerQuestion(isNamed ? INTRODUCTION : meanings[0]!)(reply, { ...input, text: isNamed ? said : text });
  reply.ask(again.question);
  return true;
}

/** "再想想吧" declines too; "换成意大利" changes the request. */
function hasDeclined({ answer, texts: [said] }: AnsweredInput): boolean {
  if (!said || answer.value === DECLINED) return true;
  return isRemark(understand(said).meanings[0] ?? '') && !marketsIn(said).length;
}

/** Starts the chosen work. Other answers say more about the request, which is then offered again. */
const afterQuestion: AnswerScript<AnsweredInput> = (reply, input) => {
  const { interrupt, answer } = input;
  const mail = readFormOfMail(interrupt.approval_id);
  if (mail) return answerQuestion(mail)(reply, { ...input, entered: enteredIn(answer) });
  const work = readEnglishQuestion(interrupt.approval_id)?.work;
  if (isWork(work))
    return interrupt.questions
      ? completeMail(work, WORK[work], enteredIn(answer))(reply, input)
      : offer(work, WORK[work])(reply, input);
  if (isWork(answer.value)) {
    const acceptedPrice = interrupt.options?.find(({ value }) => value === answer.value)?.credit ?? 0;
    return offer(answer.value, WORK[answer.value], acceptedPrice)(reply, input);
  }
  if (isQuestion(answer.value)) return answerQuestion(String(answer.value))(reply, input);
  // Questions without offers are about a search.
  const offered = interrupt.options?.map(({ value }) => value).find(isWork) ?? 'buyers';
  if (answerBeside(reply, input, offered, interrupt)) return {};
  if (hasDeclined(input)) {
    reply.endSteps().say('好的，先不开始，没有消耗小鱼干。需要时直接告诉我产品和国家。');
    return {};
  }
  return offer(offered, WORK[offered])(reply, input);
};

/** Chooses the script that continues after the user answered the question. */
export function continueScript({ approval_scope }: ChatInterrupt): AnswerScript<AnsweredInput> {
  if (approval_scope === 'ask_user_question') return afterQuestion;
  const afterApproval = approval_scope === 'paid_tools_batch' ? afterCheckApproval : afterContactsApproval;
  return (reply, input) =>
    (input.answer.type === 'text_input' && !hasDeclined(input) ? answerText : afterApproval)(reply, input);
}

/** Whether an answer only chooses among offers, and so says nothing more about the request. */
export const isChoice = (value: unknown): boolean => value === DECLINED || isWork(value) || isQuestion(value);
