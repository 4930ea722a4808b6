import { marketAndGoods } from './company';
import { handbook } from './handbook';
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
    .say(`${guide}\n${handbook(market, product)}`)
    .say('\n以上就是全部内容。你可以告诉我最想先做哪个市场，我把那一章变成本周的行动清单。');
  return { intent: ['general'], kb_used: true };
};
