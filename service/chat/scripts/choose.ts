import type { ChatInterrupt } from '@/conversation/types';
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
import { proposeMailChange } from './mail-change';
import { searchWithAnswers, askForDetails } from './questions';
import type { AnsweredInput, AnswerScript } from './script';
import { isBuyerRequest, isQuestion, requestedWork, type Work } from './recognise-request';

/** Texts that trigger rare answers for testing, and wording requests that get advice. */
const SPECIAL_SCRIPTS: [words: RegExp, script: AnswerScript][] = [
  [/^(?:测试)?报错/, failingAnswer],
  [/^(?:测试)?违规/, withdrawnAnswer],
  [/全书$/, writeHandbook],
  [/写.*(?:很长|长文|指南)|^很?长/, longAnswer],
  [/文案|润色|询盘记录/, giveAdvice],
];
const SCRIPT_BY_WORK: Record<Work, AnswerScript> = {
  competitors: listCompetitors,
  risk: assessTradeRisk,
  rhythm: predictNextPurchase,
  check: backgroundCheck,
  customs: customsRecords,
  reply: replyMail,
  plan: proposeMailChange,
  mail: outreachMail,
  compare: compareCompanies,
  contacts: findContacts,
  report: writeReport,
  analysis: analyseCompany,
};
const NEEDS_QUESTIONS = /^市场[\s\d]*$|新市场|(?:开拓|开发|进入).{0,12}市场|问卷|多选|问我|理清需求/;

/** Chooses the script for a text. A text that requests no work gets free advice. */
export function chooseScript(text: string): AnswerScript {
  const rare = SPECIAL_SCRIPTS.find(([words]) => words.test(text))?.[1];
  if (rare) return rare;
  const work = requestedWork(text);
  if (work) return SCRIPT_BY_WORK[work];
  if (isBuyerRequest(text)) return findBuyers;
  return NEEDS_QUESTIONS.test(text) && !isQuestion(text) ? askForDetails : giveAdvice;
}

/** Chooses the script that continues after the user answered the question. */
export function continueScript({ approval_scope }: ChatInterrupt): AnswerScript<AnsweredInput> {
  if (approval_scope === 'paid_tools_batch') return afterCheckApproval;
  if (approval_scope === 'hunter_contacts_batch') return afterContactsApproval;
  return searchWithAnswers;
}
