import type { ChatInterrupt } from '@/conversation/types';
import { findMarkets } from '../../prospects/markets';
import { readEnglishQuestion } from '../../trade/english-names';
import { analyseCompany, compareCompanies } from './analysis';
import { afterCheckApproval, backgroundCheck } from './background-check';
import { predictNextPurchase, listCompetitors, assessTradeRisk } from './company-advice';
import { afterContactsApproval, findContacts } from './contacts';
import { customsRecords } from './customs';
import { failingAnswer, withdrawnAnswer } from './failures';
import { findBuyers } from './find-buyers';
import { giveAdvice } from './general';
import { writeHandbook } from './handbook';
import { longAnswer } from './long-answer';
import { outreachMail, replyMail } from './mail';
import { writeReport } from './market-report';
import { changeMail } from './mail-change';
import { DECLINED, lacksCompany, offer, type Work } from './offer';
import { askForDetails } from './questions';
import type { AnsweredInput, AnswerScript, ScriptInput } from './script';
import { COMPANY, isWish, understand, type Subject, type Wish } from './understand';

/** Texts that trigger rare answers for testing. */
const RARE_TEXTS = {
  failure: /^(?:测试)?报错/,
  withdrawal: /^(?:测试)?违规/,
  handbook: /全书$/,
  guide: /写.*(?:很长|长文|指南)|^很?长/,
};
/** All work that a text can request. Whatever charges points is offered with its price first (`offer.ts`). */
export const WORK: Record<Wish | keyof typeof RARE_TEXTS, Work> = {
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
};
const isWork = (value: unknown): value is keyof typeof WORK => String(value) in WORK;

/** What a text may ask for: some work, and a question that it may be instead. `input` tells what the chat has already found. */
function readText(text: string, input?: ScriptInput) {
  const rare = Object.entries(RARE_TEXTS).find(([, words]) => words.test(text))?.[0];
  if (isWork(rare)) return { work: rare, isQuestion: false };
  const { meanings: all, isGuess, goods } = understand(text);
  const fitting = all.filter((meaning) =>
    isWish(meaning) ? !input || !lacksCompany(WORK[meaning], input) : meaning !== 'list' || input?.card,
  );
  const meanings = fitting.length ? fitting : all;
  const wish = meanings.find(isWish);
  const isAboutCompany = wish === meanings[0] && wish && WORK[wish].needs && COMPANY.test(text);
  const questions = meanings.filter((meaning): meaning is Subject => !isWish(meaning) && !isAboutCompany);
  const subject = questions.includes('list') ? 'list' : questions[0];
  // Without a verb, with a country to start in, or with goods but no company to work on, the user wants buyers.
  const isSearch =
    findMarkets(text).length > 0 && (!meanings.length || wish === 'ask' || (!fitting.length && goods !== ''));
  return {
    work: isSearch ? 'buyers' : wish,
    subject,
    isQuestion: isGuess || meanings[0] === subject,
  } as const;
}

/** The script for the likeliest meaning of a text, for conversations in the past. */
export function chooseScript(text: string): AnswerScript {
  const { work, subject, isQuestion } = readText(text);
  return work && !isQuestion ? WORK[work].script : giveAdvice(subject);
}

/** Answers a text. A text that may be a question is answered first; the work that it may request is a button below. */
export const answerText: AnswerScript = (reply, input) => {
  const { work, subject, isQuestion } = readText(input.text, input);
  if (!work) return giveAdvice(subject)(reply, input);
  const answer = subject || isQuestion ? giveAdvice(subject) : undefined;
  return offer(work, WORK[work], { answer, isQuestion })(reply, input);
};

/** Starts the chosen work. Other answers say more about the request, which is then offered again. */
const afterQuestion: AnswerScript<AnsweredInput> = (reply, input) => {
  const { interrupt, answer, texts } = input;
  const named = readEnglishQuestion(interrupt.approval_id);
  if (isWork(named?.work)) return offer(named.work, WORK[named.work], { isNamed: true })(reply, input);
  if (isWork(answer.value)) {
    const pressed = interrupt.options?.find(({ value }) => value === answer.value)?.credit ?? 0;
    return offer(answer.value, WORK[answer.value], { pressed })(reply, input);
  }
  if (!texts.length || answer.value === DECLINED) {
    reply.endSteps().say('好的，先不开始，没有消耗小鱼干。需要时直接告诉我产品和国家。');
    return {};
  }
  // Questions without offers are about a search.
  const offered = interrupt.options?.map(({ value }) => value).find(isWork) ?? 'buyers';
  return offer(offered, WORK[offered])(reply, input);
};

/** Chooses the script that continues after the user answered the question. */
export function continueScript({ approval_scope }: ChatInterrupt): AnswerScript<AnsweredInput> {
  if (approval_scope === 'paid_tools_batch') return afterCheckApproval;
  return approval_scope === 'hunter_contacts_batch' ? afterContactsApproval : afterQuestion;
}

/** Whether an answer only chooses among offers, and so says nothing more about the request. */
export const isChoice = (value: unknown): boolean => value === DECLINED || isWork(value);
