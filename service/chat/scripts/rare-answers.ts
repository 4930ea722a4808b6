import { marketAndGoods } from './company';
import { handbook } from './reports';
import allConstructs from './long-answer.txt?raw';
import type { AnswerScript } from './script';

/** An answer with every markdown construct, followed by sixty chapters. */
export const longAnswer: AnswerScript = (reply, input) => {
  const { market, product } = marketAndGoods(input);
  const query = product.hsCode ? `code=${product.hsCode}` : `q=${encodeURIComponent(product.english)}`;
  const guide = allConstructs.replace('{goods}', product.name).replace('{query}', query);
  reply
    .step('梳理提纲', ['共 60 章'])
    .step('逐章撰写', ['这一篇会比较长'])
    .endSteps()
    .say(`${guide}\n${handbook(market, product).text}`)
    .say('\n以上就是全部内容。你可以告诉我最想先做哪个市场，我把那一章变成本周的行动清单。');
  return { intent: ['general'], kb_used: true };
};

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
