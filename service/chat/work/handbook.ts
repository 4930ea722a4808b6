import { marketValues } from './market-report';
import type { ScriptInput, Work } from './script';

const TOPICS =
  '市场规模 进口结构 批发渠道 连锁零售 工程项目 线上销售 价格与利润 认证与标签 物流与清关 付款与信用 竞争对手 进入计划';

/** An underlined title, and twelve chapters of very different length with five headings each and another inside a quote. */
export function handbookOf(input: ScriptInput) {
  const { market, product, city, port, code } = marketValues(input);
  const title = `${market}${product}市场全书`;
  const chapters = TOPICS.split(' ').map((topic, at) => {
    const paragraph = `${city} 一带的买家最先反映${topic}的变化，${port} 港的到港节奏大约晚六周。\n\n`;
    const rows = Array.from(
      { length: 3 + (at % 5) },
      (_, row) => `| ${topic}指标 ${row + 1} | ${19 + at * 28}.2 | ${22 + at * 28}.8 | +${row}% |`,
    );
    return `## ${at + 1}. ${topic}

${market}${product}的${topic}，按采购顺序说明。

### 现状

${paragraph.repeat(1 + ((14 - at) % 7))}### 数据

${paragraph}| 指标 | 去年 | 今年 | 变化 |
| --- | ---: | ---: | ---: |
${rows.join('\n')}

### 风险

> ### 提示
>
> ${topic}方面的数字每季度更新一次，引用前请核对日期。

- **时间**：旺季前 12 周没有定下来的事，当年多半做不成。
- **依赖**：前两家客户占比过高时，先谈第三家再谈涨价。

### 小结

${paragraph.repeat(1 + ((15 - at) % 7))}`;
  });
  return { title, text: `${title}\n---\n\n${chapters.join('')}`, code };
}

/** For testing long reports. */
export const handbook: Work = {
  label: '写市场全书',
  words: /全书/,
  script(reply, input) {
    const { title, text, code } = handbookOf(input);
    reply
      .step('收集市场数据')
      .endSteps()
      .report(`reports/${input.user_id}/handbook--${code}-${input.newId('report')}.md`, title, text)
      .say('全书已写好，共十二章，可以按目录查阅。')
      .chargePoints([{ title: '市场报告', points: 30 }]);
    return { intent: ['report'], kb_used: true };
  },
};
