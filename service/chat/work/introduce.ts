import type { AnswerScript } from './script';
import { WORKS } from './works';

export const INTRODUCTION = '这里是本地演示，没有接入真正的助手，不能自由回答。';

/** Answers a text that asks for nothing of the list: the first time with examples of all work, then in one line. */
export const introduce: AnswerScript = (reply, { isIntroduced, isOutreach }) => {
  const examples = Object.values(WORKS).flatMap((work) => ('example' in work ? `- ${work.example}` : []));
  const hint = isOutreach
    ? '配置请点「修改触达配置」；某家公司的计划，请打开那家公司，在「AI 调整」里说。'
    : '可以点输入框上方的按钮，';
  reply
    .endSteps()
    .say(
      isIntroduced
        ? `本地演示答不了这个。${hint}也可以说“帮我找 5 家德国的进口商”。`
        : `${INTRODUCTION}${hint}也可以照着说：\n\n${examples.join('\n')}`,
    );
  return { intent: ['general'] };
};
