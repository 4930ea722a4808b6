import { ENTRIES } from '../knowledge/entries';
import { fillIn } from '../knowledge/fill-in';
import { describeList } from './describe-list';
import { confirmTrade, readOwnFacts } from './own-facts';
import { readyMail } from './ready-mail';
import type { AnswerScript, ScriptInput } from './script';
import { FOUND_COMPANIES, INTRODUCTION, OWN_DATA } from './understand';

/** Answers that depend on the chat or on the user's data. */
const ANSWERS: Record<string, (input: ScriptInput) => string> = {
  [INTRODUCTION]: confirmTrade,
  [OWN_DATA]: readOwnFacts,
  [FOUND_COMPANIES]: describeList,
};
const answers = new Map(ENTRIES.map(({ name, answer }) => [name, answer]));
/** Whether a name stands for a question or remark that has an answer. */
export const isQuestion = (name: unknown): boolean =>
  typeof name === 'string' && (Object.hasOwn(ANSWERS, name) || Boolean(answers.get(name)));

const areas = new Map(ENTRIES.map(({ name, area }) => [name, area]));
/** Whether users say this, but would not ask for it: "谢谢". */
export const isRemark = (name: string): boolean => areas.get(name) === 'talk' && !(name in ANSWERS);
/** Whether the answer is a text to send. */
export const isReadyMail = (name: string): boolean => areas.get(name) === 'mails';
/** Whether two meanings are about the same matter, so that either helps; all kinds of work are. */
export const areRelated = (one: string, other = ''): boolean => areas.get(one) === areas.get(other);

/** Answers a question free of charge. */
export const answerQuestion =
  (name: string): AnswerScript =>
  (reply, input) => {
    const answer = ANSWERS[name]?.(input) ?? fillIn(answers.get(name) ?? '', input, name);
    if (isReadyMail(name)) return readyMail(name, answer)(reply, input);
    const companies = input.companies.length === 1 ? [`公司：${input.companies[0]?.display_name}`] : [];
    reply.step('理解问题', companies).endSteps().wait(250).say(answer);
    return { intent: ['general'], kb_used: false };
  };
