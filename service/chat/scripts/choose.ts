import type { ChatInterrupt } from '@/conversation/types';
import { readEnglishQuestion } from '../../trade/english-names';
import { analyseCompany, compareCompanies } from './analysis';
import { afterCheckApproval, backgroundCheck } from './background-check';
import { predictNextPurchase, listCompetitors, assessTradeRisk } from './company-advice';
import { afterContactsApproval, findContacts } from './contacts';
import { customsRecords } from './customs';
import { failingAnswer, withdrawnAnswer } from './failures';
import { findBuyers } from './find-buyers';
import { giveAdvice, hasAdvice } from './general';
import { writeHandbook } from './handbook';
import { longAnswer } from './long-answer';
import { outreachMail, replyMail } from './mail';
import { writeReport } from './market-report';
import { proposeMailChange } from './mail-change';
import { DECLINED, offer, start, type Work } from './offer';
import { askForDetails } from './questions';
import { refineList } from './refine-list';
import type { AnsweredInput, AnswerScript } from './script';
import { understand, type Wish } from './understand';

/** Texts that trigger rare answers for testing. */
const RARE_SCRIPTS: [words: RegExp, script: AnswerScript][] = [
  [/^(?:测试)?报错/, failingAnswer],
  [/^(?:测试)?违规/, withdrawnAnswer],
  [/全书$/, writeHandbook],
  [/写.*(?:很长|长文|指南)|^很?长/, longAnswer],
];
const WORK: Record<Wish, Work> = {
  talk: { label: '只是问问', script: giveAdvice },
  buyers: { label: '找客户', script: (reply, input) => (input.search ?? findBuyers)(reply, input) },
  contacts: { label: '找联系人', script: findContacts, asksItself: true },
  check: { label: '做背景调查', script: backgroundCheck, asksItself: true },
  customs: { label: '查海关数据', script: customsRecords },
  analysis: { label: '分析公司', script: analyseCompany },
  competitors: { label: '分析竞争对手', script: listCompetitors },
  risk: { label: '评估交易风险', script: assessTradeRisk },
  rhythm: { label: '预测采购时间', script: predictNextPurchase },
  compare: { label: '对比这些公司', script: compareCompanies },
  report: { label: '写市场报告', script: writeReport },
  mail: { label: '写开发信', script: outreachMail },
  reply: { label: '写回复', script: replyMail },
  plan: { label: '改触达邮件', script: proposeMailChange },
  ask: { label: '先选市场', script: askForDetails },
};

/** From this share on, a text is understood without doubt. */
const CERTAIN = 0.6;
const POSSIBLE = 0.25;

/** What the text may ask for; several when in doubt, unless it may be a question that free advice answers. */
function wishesIn(text: string): Wish[] {
  const likely = understand(text).filter(({ share }) => share >= POSSIBLE);
  const wishes = likely.map(({ wish }) => wish);
  const [first = 'talk'] = wishes;
  const isCertain = (likely[0]?.share ?? 1) >= CERTAIN;
  return isCertain ? [first] : wishes.includes('talk') && hasAdvice(text) ? ['talk'] : wishes;
}

const rareScript = (text: string) => RARE_SCRIPTS.find(([words]) => words.test(text))?.[1];

/** The script for the likeliest meaning of a text, for conversations in the past. */
export const chooseScript = (text: string): AnswerScript =>
  rareScript(text) ?? WORK[wishesIn(text)[0] ?? 'talk'].script;

/** Answers a text. Work that costs points, or that the user may not have meant, is offered first. */
export const answerText: AnswerScript = (reply, input) => {
  const wishes: Wish[] = refineList(input) ? ['talk'] : wishesIn(input.text);
  return (rareScript(input.text) ?? offer(WORK, wishes))(reply, input);
};

/** Starts the chosen work. Other answers say more about the request, which is then offered again. */
const afterQuestion: AnswerScript<AnsweredInput> = (reply, input) => {
  const { interrupt, answer, texts } = input;
  const named = readEnglishQuestion(interrupt.approval_id);
  if (named) return WORK[named.work as Wish].script(reply, input);
  if (String(answer.value) in WORK) return start(WORK, answer.value as Wish)(reply, input);
  if (!texts.length || answer.value === DECLINED) {
    reply.endSteps().say('好的，先不开始，没有消耗小鱼干。需要时直接告诉我产品和国家。');
    return {};
  }
  const offered = (interrupt.options ?? []).flatMap(({ value }) =>
    String(value) in WORK ? (value as Wish) : [],
  );
  // Questions without offers are about a search.
  return offer(WORK, offered.length ? offered : ['buyers'])(reply, input);
};

/** Chooses the script that continues after the user answered the question. */
export function continueScript({ approval_scope }: ChatInterrupt): AnswerScript<AnsweredInput> {
  if (approval_scope === 'paid_tools_batch') return afterCheckApproval;
  return approval_scope === 'hunter_contacts_batch' ? afterContactsApproval : afterQuestion;
}

/** Whether an answer only chooses among offers, and so says nothing more about the request. */
export const isChoice = (value: unknown): boolean => value === DECLINED || String(value) in WORK;
