import type { Exchange } from './exchange';

/**
 * The landing page's example conversations by chat name. The last answer starts with the chat list's preview
 * text.
 */
export const examples: Partial<Record<string, (latest: string) => Exchange[]>> = {
  法国太阳能灯进口商: (latest) => [
    { ask: '帮我找法国的太阳能灯进口商，最好近一年从中国进过货', count: 18 },
    {
      ask: '先联系哪几家？',
      say: `${latest}

建议按这个顺序联系：

1. **正在换供应商的 4 家**：近半年出现了新的中国发货人，最愿意听报价。
2. **旺季前补货的 5 家**：每年 2 月集中下单，现在联系正好。
3. **只有一家供应商的 2 家**：用交期和小批量切入。

需要的话，我可以马上给第一组写开发信。`,
    },
  ],
  'Lumière du Sud 背景调查': (latest) => [
    { ask: '对 Lumière du Sud SARL 做背景调查', answer: { type: 'selection', value: 0 } },
    {
      ask: '能不能合作？',
      say: `${latest}

公司真实存在，进口记录连续，没有欠款记录。第一次合作仍然先收预付款，两单之后再谈账期。`,
    },
  ],
  每天一批北美宠物用品买家: (latest) => [
    { ask: '帮我找美国的宠物用品进口商，每天早上给我一批新的', count: 9 },
    {
      ask: '把今天的结果总结一下',
      say: `${latest}

其中 3 家是第一次从中国进口，2 家刚刚换过供应商。在「智能体」里建好客群、打开定时以后，每天 9 点会自动找新的一批。`,
    },
  ],
  让采购当天回复的开发信: (latest) => [
    { ask: '帮我给德国的灯具采购写一封开发信，要让人当天就想回复' },
    {
      ask: '再短一点，不要像群发',
      say: `${latest}

> **Subject:** Your spring downlights – 3 weeks instead of 8
>
> Hi Katrin,
>
> your spring range usually ships from Ningbo in January, right when the ports are full. We keep the same downlights in stock near Hamburg.
>
> Would a sample on your desk this Friday help?

发送前只需要换掉名字和产品，其余可以原样使用。`,
    },
  ],
  展会名片变成跟进计划: (latest) => [
    {
      ask: '我在法兰克福展会收了 23 张名片，帮我排一个跟进顺序',
      say: `${latest}

| 分组 | 人数 | 什么时候 | 说什么 |
| --- | ---: | --- | --- |
| 当场要过报价 | 6 | 今天 | 报价单和样品照片 |
| 聊过产品 | 9 | 两天内 | 他们看过的那一款 |
| 只换了名片 | 8 | 下周 | 一句问候和目录 |`,
    },
  ],
  墨西哥五金工具市场: (latest) => [
    { ask: '写一份墨西哥五金工具市场报告' },
    { ask: '一句话：值不值得做？', say: `${latest}\n\n竞争少、复购快，而且不需要单独的安全认证。` },
  ],
};
