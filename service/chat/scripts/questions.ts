import type { ChatInterrupt } from '@/conversation/types';
import text from './questions.json?raw';
import type { AnswerScript } from './script';

const QUESTIONS = JSON.parse(text) as [Question, ...Question[]];
type Question = NonNullable<ChatInterrupt['questions']>[number];

/** Asks for the country before searching, or for more if the user wants to be asked. */
export const askForDetails: AnswerScript = (reply, input) => {
  const [market] = QUESTIONS;
  const isBatch = /几个问题|多个问题|问卷|[理我]清?.*需求/.test(input.text);
  reply
    .step('理解需求', ['信息还不够具体'])
    .note('需要你补充信息\n<interrupt index=0 />\n')
    .ask({
      approval_scope: 'ask_user_question',
      allow_text_input: true,
      message: isBatch ? '回答三个小问题，我就能开始筛选' : `${market.question}没列出来的直接写。`,
      questions: isBatch ? QUESTIONS : [market],
      // The client shows a single question as a plain choice only if its options are here too.
      ...(isBatch ? {} : { options: market.options?.map(({ label }) => ({ label, value: label })) }),
    });
  return {};
};
