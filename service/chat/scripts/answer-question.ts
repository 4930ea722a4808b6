import { ENTRIES } from '../knowledge/entries';
import { fillIn, partAsked } from '../knowledge/fill-in';
import { isAbout, openingOf } from '../knowledge/relevance';
import { describeList } from './describe-list';
import { confirmTrade, readOwnFacts } from './own-facts';
import { readyMail } from './ready-mail';
import type { AnswerScript, ScriptInput } from './script';
import { INTRODUCTION, QUESTION } from './evidence';
import type { FollowUp } from './follow-up';
import { areaOf, FOUND_COMPANIES, isTopic, OWN_DATA, understand } from './understand';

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

/** Whether users say this, but would not ask for it: "谢谢". */
export const isRemark = (name: string): boolean => areaOf(name) === 'talk' && !(name in ANSWERS);
/** Whether the answer is a text to send. */
export const isReadyMail = (name: string): boolean => areaOf(name) === 'mails';
/** Answers a further question; if it is about the last answer, with the part that it names. */
export const answerFollowUp =
  ({ text, topic }: FollowUp): AnswerScript =>
  (reply, input) => {
    const full = { ...input, text };
    if (topic !== understand(input.previous ?? '').meanings[0]) return answerQuestion(topic)(reply, full);
    const answer = fillIn(answers.get(topic) ?? '', full, topic);
    reply
      .step('理解问题')
      .endSteps()
      .say(partAsked(answer, input.text) || openingOf(answer));
    return {};
  };

/** The parts of a text that ask for something else, with the entries that answer them: "积分用完了咋办 能开票不". */
const alsoAskedIn = (text: string, name: string) =>
  text.split(/[，。？！,?!\s]+/).flatMap((clause) => {
    const { meanings, isGuess } = understand(clause);
    const [other = ''] = meanings;
    const isAsked = clause.length > 3 && (/[不没吧]$/.test(clause) || QUESTION.test(clause));
    // "要多少钱" after a question about trade does not ask for the price of this program.
    const isNear = (areaOf(other) === 'program') === (areaOf(name) === 'program');
    const isOther = isAsked && !isGuess && isTopic(other) && other !== name && isNear;
    return isOther && isAbout(clause, other) ? [[other, clause] as const] : [];
  });

/** Answers a question free of charge. `likely` is another meaning of the text. */
export const answerQuestion =
  (name: string, likely = ''): AnswerScript =>
  (reply, input) => {
    const fill = (entry: string, asked: string) => fillIn(answers.get(entry) ?? '', input, entry, asked);
    const others = new Map(isTopic(name) ? alsoAskedIn(input.text, name) : []);
    const rest = [...others.values()].reduce((left, clause) => left.replace(clause, ''), input.text);
    if (isTopic(name) && isTopic(likely) && !others.has(likely)) others.set(likely, input.text);
    const answer =
      ANSWERS[name]?.(input) ??
      [
        // Letters stay as they are.
        fill(name, isReadyMail(name) ? '' : rest),
        ...[...others].map(([other, clause]) => `**${other}**\n\n${openingOf(fill(other, clause))}`),
      ].join('\n\n');
    if (isReadyMail(name)) return readyMail(name, answer)(reply, input);
    const companies = input.companies.length === 1 ? [`公司：${input.companies[0]?.display_name}`] : [];
    reply.step('理解问题', companies).endSteps().wait(250).say(answer);
    return { intent: ['general'], kb_used: false };
  };
