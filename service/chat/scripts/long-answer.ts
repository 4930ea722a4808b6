import type { Product } from '../../trade/goods';
import { marketAndGoods } from './company';
import { handbook } from './handbook';
import type { AnswerScript } from './script';

const allConstructs = ({ name, english, hsCode }: Product) => `# 出口开发全流程指南

这份指南从**选市场**讲到*首单交付*，~~不讲空话~~，每一步都给出可以照着做的动作。公司名、数字和邮件都可以替换成你自己的。

## 1. 先算清楚利润

报价不是成本加一个百分比。目标售价 $P$ 要同时覆盖出厂成本 $C$、运费 $F$ 和关税率 $t$：

$$
P = \\frac{(C + F)(1 + t)}{1 - m}
$$

其中 $m$ 是买家期望的毛利率。以一款 9.6 美元的${name}为例：

| 项目 | 德国 | 美国 | 波兰 |
| :--- | ---: | ---: | ---: |
| 出厂价 | $9.60 | $9.60 | $9.60 |
| 单件运费 | $0.42 | $0.58 | $0.47 |
| 关税 | 4.7% | 28.9% | 4.7% |
| 到岸成本 | **$10.49** | **$13.12** | **$10.54** |

> 关税会变动。报价单上写明“按下单当日税率”，
> 可以避免一次谈好的利润被政策吃掉。

## 2. 开发节奏

\`\`\`mermaid
flowchart LR
  A[筛选买家] --> B[背景调查]
  B --> C{值得跟进?}
  C -- 是 --> D[开发信]
  C -- 否 --> A
  D --> E[样品]
  E --> F[首单]
\`\`\`

1. 第一周：确定两个市场，各找 30 家公司
   - 近 12 个月有进口记录
   - 官网能打开，邮箱域名一致
     - 邮箱是公共域名的，放到最后
2. 第二周：只给前 10 家写信
3. 第三周：复盘回复率，再扩大名单

### 出发前的检查清单

- [x] 产品目录有英文和当地语言版本
- [x] 检测证书在有效期内
- [ ] 样品费政策写进报价单
- [ ] 准备好三张实拍图

## 3. 一段可以直接用的数据格式

把名单整理成下面的样子，导入时不会丢字段：

\`\`\`json
{
  "company": "Nordwind Handels GmbH",
  "country": "DE",
  "contacts": [{ "name": "Katrin Albers", "title": "Head of Sourcing" }],
  "next_step": "send_samples"
}
\`\`\`

也可以用一行命令检查表格里有没有重复的域名：\`sort domains.txt | uniq -d\`。

---

## 4. 常用资料

- [海关税率查询示例](https://tariff.example/search?${hsCode ? `code=${hsCode}` : `q=${encodeURIComponent(english)}`})
- 客服邮箱：<help@lance.example>
`;

/** An answer with every markdown construct, followed by sixty chapters. */
export const longAnswer: AnswerScript = (reply, input) => {
  const { market, product } = marketAndGoods(input);
  reply
    .step('梳理提纲', ['共 60 章'])
    .step('逐章撰写', ['这一篇会比较长'])
    .endSteps()
    .say(`${allConstructs(product)}\n${handbook(market, product)}`)
    .say('\n以上就是全部内容。你可以告诉我最想先做哪个市场，我把那一章变成本周的行动清单。');
  return { intent: ['general'], kb_used: true };
};
