import allConstructs from './long-answer.txt?raw';
import { handbookOf } from './handbook';
import type { AnswerScript, Work } from './script';

/** Answers for testing the client. */

/** An answer with every markdown construct, followed by twelve chapters. */
export const guide: Work = {
  label: '写一篇很长的指南',
  words: /很长|指南/,
  script(reply, input) {
    const [{ name, english }] = input.trade.goods;
    const text = allConstructs
      .replace('{goods}', () => name)
      .replace('{query}', `q=${encodeURIComponent(english)}`);
    reply
      .step('梳理提纲', ['共 12 章'])
      .step('逐章撰写', ['这一篇会比较长'])
      .endSteps()
      .say(`${text}\n${handbookOf(input).text}\n以上就是全部内容。`);
    return { intent: ['general'], kb_used: true };
  },
};

/** Fails in the middle of the work. */
export const failingAnswer: AnswerScript = (reply) => {
  reply
    .step('检索海外买家', ['正在连接数据源', '等待响应'])
    .say('我先查一下这个市场最近的进口情况')
    .fail('e', '数据源暂时没有响应，本次没有消耗小鱼干，请稍后重试。');
  return {};
};
export const failure: Work = { label: '测试报错', words: /报错/, script: failingAnswer };

/** Is withdrawn after some text because of a violation. */
export const withdrawnAnswer: AnswerScript = (reply) => {
  reply
    .step('理解问题')
    .say('关于你提到的这类货物')
    .fail('violation', '这个问题涉及受限内容，我无法提供帮助。你可以换一个产品或市场继续。');
  return {};
};
export const withdrawal: Work = { label: '测试违规', words: /违规/, script: withdrawnAnswer };
