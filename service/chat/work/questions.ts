import type { InterruptQuestion } from '@/conversation/types';
import text from './questions.json?raw';
import type { AnswerScript, Work } from './script';

const QUESTIONS = JSON.parse(text) as [InterruptQuestion, ...InterruptQuestion[]];
const common = { approval_scope: 'ask_user_question', allow_text_input: true };

/** Asks for the country of a search. */
export const askForCountry: AnswerScript = (reply) => {
  const [market] = QUESTIONS;
  reply.step('理解需求', ['还不知道要找哪个国家']).askInSteps('需要你补充信息', {
    ...common,
    message: `${market.question}没列出来的直接写。`,
    questions: [market],
    // The client shows a single question as a plain choice only if its options are here too.
    options: market.options?.map(({ label }) => ({ label, value: label })) ?? [],
  });
  return {};
};

/** Asks several questions in one form before a search. */
export const questionnaire: Work = {
  label: '先回答几个问题',
  words: /问卷|几个问题|理清需求/,
  script(reply) {
    reply.step('理解需求', ['先问几个问题']).askInSteps('需要你补充信息', {
      ...common,
      message: '回答三个小问题，我就能开始筛选',
      questions: QUESTIONS,
    });
    return {};
  },
};
