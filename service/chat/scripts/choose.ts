import type { ChatInterrupt } from '@/conversation/types';
import { analyseCompany, compareCompanies } from './analysis';
import { afterCheckApproval, backgroundCheck } from './background-check';
import { buyingRhythm, competitors, tradeRisk } from './company-advice';
import { afterContactsApproval, findContacts } from './contacts';
import { customsRecords } from './customs';
import { brokenAnswer, withdrawnAnswer } from './failures';
import { findBuyers } from './find-buyers';
import { general } from './general';
import { writeHandbook } from './handbook';
import { longAnswer } from './long-answer';
import { outreachMail, replyMail } from './mail';
import { writeReport } from './market-report';
import { planChange } from './plan-change';
import { afterQuestion, askBack } from './questions';
import type { Answered, Script } from './script';
import { wantsBuyers, workIn, type Work } from './wishes';

/** Words that try out rare answers, and ask back. */
const SCRIPTS: [words: RegExp, script: Script][] = [
  [/^(?:测试)?报错/, brokenAnswer],
  [/^(?:测试)?违规/, withdrawnAnswer],
  [/全书$/, writeHandbook],
  [/写.*(?:很长|长文|指南)|^很?长/, longAnswer],
  [/文案|润色|询盘记录/, general],
];
const OF_WORK: Record<Work, Script> = {
  competitors,
  risk: tradeRisk,
  rhythm: buyingRhythm,
  check: backgroundCheck,
  customs: customsRecords,
  reply: replyMail,
  plan: planChange,
  mail: outreachMail,
  compare: compareCompanies,
  contacts: findContacts,
  report: writeReport,
  analysis: analyseCompany,
};
const UNDECIDED = /^市场[\s\d]*$|新市场|(?:开拓|开发|进入).{0,12}市场|问卷|多选|问我|理清需求/;

/** Chooses the answer by the user's words. What is no request for work is advised on, which costs nothing. */
export function chooseScript(text: string): Script {
  const rare = SCRIPTS.find(([words]) => words.test(text))?.[1];
  if (rare) return rare;
  const work = workIn(text);
  if (work) return OF_WORK[work];
  if (wantsBuyers(text)) return findBuyers;
  return UNDECIDED.test(text) ? askBack : general;
}

/** How the answer goes on once its question is answered. */
export function continueScript({ approval_scope }: ChatInterrupt): Script<Answered> {
  if (approval_scope === 'paid_tools_batch') return afterCheckApproval;
  if (approval_scope === 'hunter_contacts_batch') return afterContactsApproval;
  return afterQuestion;
}
