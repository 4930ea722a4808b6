import type { AnswerScript, Work } from './script';
import { WORKS } from './works';

/** The value of the option that starts nothing. */
export const DECLINED = 'none';

export const INTRODUCTION = '这里是本地演示，没有接入真正的助手，只会做几件固定的事。';

/** Answers a text that asks for nothing of the list: the first time with buttons for other texts, then in one line. */
export const introduce: AnswerScript = (reply, { isIntroduced, isOutreach }) => {
  const hint = isOutreach
    ? '配置请点「修改触达配置」；某家公司的计划，请打开那家公司，在「AI 调整」里说。'
    : '';
  reply.endSteps();
  if (isIntroduced) {
    reply.say(`本地演示答不了这个。${hint || '可以说“帮我找 5 家德国的进口商”。'}`);
    return { intent: ['general'] };
  }
  const examples = Object.entries<Work>(WORKS).flatMap(([value, { example: label }]) =>
    label ? { value, label } : [],
  );
  reply.say(INTRODUCTION + hint).ask({
    approval_scope: 'ask_user_question',
    message: '可以从这些开始，花小鱼干之前会再问你：',
    options: [...examples, { value: DECLINED, label: '先不用' }],
  });
  return { intent: ['general'] };
};
