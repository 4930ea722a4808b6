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

/** Words in the user's message choose the answer; the first match wins. */
const SCRIPTS: [words: RegExp, script: Script][] = [
  [/报错|出错|错误/, brokenAnswer],
  [/违规|敏感/, withdrawnAnswer],
  [/全书/, writeHandbook],
  [/长文|很长|长一点|详细指南|完整指南|^长/, longAnswer],
  [/竞争对手/, competitors],
  [/交易风险|风险评估/, tradeRisk],
  [/采购(周期|节奏)/, buyingRhythm],
  [/背调|背景调查|资信/, backgroundCheck],
  [/文案|润色|询盘记录/, general],
  [/海关|提单|进口记录/, customsRecords],
  [/写.*(回复|回信)/, replyMail],
  [/触达计划|(?<!写)第[一二三]封/, planChange],
  [/开发信|邮件/, outreachMail],
  [/批量|对比这些|核对名单/, compareCompanies],
  [/联系人|决策人/, findContacts],
  [/报告/, writeReport],
  [/分析(一下)?.*(公司|GmbH|Ltd|Inc|S\.|B\.V)|公司分析/, analyseCompany],
  [/付款|认证|物流|海运|运费|异议|太贵|谈判/, general],
  [/找|客户|买家|进口商|批发商|经销商|德国/, findBuyers],
  [/市场|问/, askBack],
];

export const chooseScript = (text: string): Script =>
  SCRIPTS.find(([words]) => words.test(text))?.[1] ?? general;

/** How the answer goes on once its question is answered. */
export function continueScript({ approval_scope }: ChatInterrupt): Script<Answered> {
  if (approval_scope === 'paid_tools_batch') return afterCheckApproval;
  if (approval_scope === 'hunter_contacts_batch') return afterContactsApproval;
  return afterQuestion;
}
