import { countryName, type Market } from '../../prospects/markets';
import { isSeededTrade, type Trade } from '../../trade/example';
import { UNFINISHED } from '../../trade/company-facts';
import { documentsOf, pagesOf, textPage, type Company } from '../seeded/profile';
import { titleOf, type KbChange } from '../write-changes';

const marketNames = (markets: readonly Market[]): string =>
  markets
    .slice(0, 4)
    .map(({ code }) => countryName(code))
    .join('、');
const bullets = (lines: readonly (string | false | undefined)[]): string =>
  lines
    .filter(Boolean)
    .map((line) => `- ${line}`)
    .join('\n');
const links = (sources: readonly string[]): string =>
  sources.map((path) => `[${titleOf(path).replace(/\.\w+$/, '')}](${path})`).join('、');

/** The company's own words. They are quoted, because a summary would lose or change facts. */
const quote = ({ statements }: Trade): string => bullets(statements) || '资料里还没有写明规模、交期和认证。';
const quoteUnfinished = ({ statements }: Trade): string =>
  bullets(statements.filter((line) => UNFINISHED.test(line))) || '资料里没有提到正在办理的事项。';

const DOCUMENTS: readonly [slug: string, text: (company: string, trade: Trade) => string][] = [
  [
    'company-profile',
    (company, trade) => `# 公司画像

## 30 秒版

${company}${trade.isExample ? '的主营产品还没有写明，补充一份产品介绍后会更新这里。' : `主营${trade.goods[0].name}${trade.markets.length ? `，面向${marketNames(trade.markets)}的买家` : ''}。`}

${trade.isExample ? '' : `## 卖什么\n\n${bullets(trade.goods.slice(0, 8).map(({ name }) => name))}\n\n`}## 还不能承诺的

${quoteUnfinished(trade)}

## 可验证事实

${quote(trade)}${trade.sources.length ? `\n\n来源：${links(trade.sources)}` : ''}`,
  ],
  [
    'ideal-customer-profile',
    (_company, trade) => `# 理想客户画像

## 谁最可能买

${marketNames(trade.markets) || '海外'}经营${trade.isExample ? '同类产品' : trade.goods[0].name}的进口商和批发商，员工 20 至 200 人，已有从中国进口的经验。

## 不合适的买家

只做零售的小店；交期和起订量都谈不拢的项目商。遇到时礼貌谢绝，介绍给本地经销商。`,
  ],
  [
    'outreach-strategy',
    (_company, trade) => `# 客户触达策略

## 第一句说什么

从对方官网上的一个品类说起，再说一件资料里能证明的事。

## 跟进节奏

1. 第 3 天：附上${trade.isExample ? '对应型号' : trade.goods[0].name}的报价
2. 第 8 天：提出寄样
3. 第 15 天：问补货计划

| 买家 | 切入点 |
| --- | --- |
| 批发商 | 交期与补货 |
| 自有品牌 | 贴牌与包装 |`,
  ],
];

/** The business documents of a company, written from the user's trade. */
export const documentsFor = (company: Company, trade: Trade): KbChange[] =>
  isSeededTrade(trade) && company.site
    ? documentsOf(company)
    : DOCUMENTS.map(([slug, text]) => ({
        path: `/deliverables/${slug}.md`,
        content: `${text(trade.company || company.name, trade)}\n`,
      }));

/** The page of a company whose goods are unknown. */
export const unknownPage = (company: Company): KbChange =>
  textPage(
    company,
    '公司介绍',
    `${company.name}的官网是 ${company.site}。主营产品、规模和认证还没有写明，上传一份产品介绍或报价单后会补上。`,
    0,
  );

/** The pages of a company's web site. What the user has uploaded says more about other trades, and is quoted. */
export const sitePagesFor = (company: Company, trade: Trade): KbChange[] => {
  if (trade.isExample) return [unknownPage(company)];
  if (isSeededTrade(trade)) return pagesOf(company);
  const text = `${trade.company || company.name}主营${trade.goods[0].name}。\n\n${quote(trade)}`;
  return [textPage(company, '公司介绍', text, 0)];
};
