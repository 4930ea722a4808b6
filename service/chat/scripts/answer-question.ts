import { ENTRIES } from '../knowledge/entries';
import { fillIn } from '../knowledge/fill-in';
import { describeList } from './describe-list';
import { confirmTrade, readOwnFacts } from './own-facts';
import { readyMail } from './ready-mail';
import type { AnswerScript, ScriptInput } from './script';
import { QUESTION } from './evidence';
import { FOUND_COMPANIES, INTRODUCTION, OWN_DATA, understand } from './understand';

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

/** The openings of answers to what else a question about the program asks: "积分用完了咋办 能开票不". */
function alsoAsked(text: string, name: string): string[] {
  if (areas.get(name) !== 'program') return [];
  const others = text.split(/[，。？！,?!\s]+/).flatMap((clause) => {
    const { meanings, isUnclear, isGuess } = understand(clause);
    const isAsked = clause.length > 3 && (/[不没吧]$/.test(clause) || QUESTION.test(clause));
    return isAsked && !isUnclear && !isGuess ? meanings.slice(0, 1) : [];
  });
  return [...new Set(others)]
    .filter((other) => other !== name && areas.get(other) === 'program')
    .map((other) => `\n\n**${other}**：${answers.get(other)?.split('\n\n')[0]}`);
}

/** Answers a question free of charge. */
export const answerQuestion =
  (name: string): AnswerScript =>
  (reply, input) => {
    const answer =
      ANSWERS[name]?.(input) ??
      fillIn([answers.get(name), ...alsoAsked(input.text, name)].join(''), input, name);
    if (isReadyMail(name)) return readyMail(name, answer)(reply, input);
    const companies = input.companies.length === 1 ? [`公司：${input.companies[0]?.display_name}`] : [];
    reply.step('理解问题', companies).endSteps().wait(250).say(answer);
    return { intent: ['general'], kb_used: false };
  };
