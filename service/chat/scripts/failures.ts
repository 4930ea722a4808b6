import type { AnswerScript } from './script';

/** Fails in the middle of the work. */
export const failingAnswer: AnswerScript = (reply) => {
  reply
    .step('检索海外买家', ['正在连接数据源', '等待响应'])
    .say('我先查一下这个市场最近的进口情况')
    .fail('e', '数据源暂时没有响应，本次没有消耗小鱼干，请稍后重试。');
  return {};
};

/** Is withdrawn after some text because of a violation. */
export const withdrawnAnswer: AnswerScript = (reply) => {
  reply
    .step('理解问题')
    .say('关于你提到的这类货物')
    .fail('violation', '这个问题涉及受限内容，我无法提供帮助。你可以换一个产品或市场继续。');
  return {};
};
