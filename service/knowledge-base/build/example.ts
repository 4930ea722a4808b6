import { hostOf, siteKey } from '../sites/address';
import type { KbChange } from '../write-changes';

/** What a build writes in place of an analysis. Every text says that it is an example. */

const NOTE = '> 这是示例。本地演示不会分析资料，请把下面换成自己的内容。';

/** The page that stands for a web site. */
export const examplePage = (url: string): KbChange => ({
  path: `/wiki/示例页面/${siteKey(url)}.md`,
  content: `# 示例：${hostOf(url)}

> 这是示例页面。本地演示不会读取网站，这里没有 ${hostOf(url)} 的内容。

## 这里会有什么

连接正式服务后，官网会整理成这样的页面：公司介绍、产品、认证、交期。

## 放进自己的资料

- 上传文件：Word、Excel 和文本文件的内容会成为页面。
- 修改这一页：选中一段文字，引用到对话，再说“改成「……」”，写上新的文字。
`,
  facts: { domain: hostOf(url) },
});

/** The business documents, in the order in which they are written. */
export const EXAMPLE_DOCUMENTS: readonly KbChange[] = [
  {
    path: '/deliverables/company-profile.md',
    content: `# 公司画像

${NOTE}

## 30 秒版

用三句话写清楚：做什么，卖给谁，买家为什么选你们。

## 可验证事实

- 成立年份、员工人数和产能
- 认证和检测报告
`,
  },
  {
    path: '/deliverables/ideal-customer-profile.md',
    content: `# 理想客户画像

${NOTE}

## 谁最可能买

写下国家、公司类型和规模。

## 不合适的买家

写下不接的订单，例如数量太小或交期太短。
`,
  },
  {
    path: '/deliverables/outreach-strategy.md',
    content: `# 客户触达策略

${NOTE}

## 第一句说什么

写下开场时提到的产品，以及对方为什么会关心。

## 跟进节奏

写下每封信隔几天发，各说什么。
`,
  },
];
