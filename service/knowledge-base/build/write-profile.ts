import { fill, type Values } from '../../outreach/texts/sentence';
import { countryName, type Market } from '../../prospects/markets';
import { isSeededTrade, type Trade } from '../../trade/example';
import { UNFINISHED } from '../../trade/company-facts';
import { documentsOf, pagesOf, textPage, type Company } from '../seeded/profile';
import { titleOf, type KbChange } from '../write-changes';
import documents from './documents.txt?raw';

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

/** What the business documents tell about a company. */
function valuesFor(company: string, trade: Trade): Values {
  const { isExample, goods, markets, sources } = trade;
  const buyers = markets.length ? `，面向${marketNames(markets)}的买家` : '';
  const list = bullets(goods.slice(0, 8).map(({ name }) => name));
  return {
    company,
    about: isExample
      ? '的主营产品还没有写明，补充一份产品介绍后会更新这里。'
      : `主营${goods[0].name}${buyers}。`,
    goods: isExample ? '' : `## 卖什么\n\n${list}\n\n`,
    unfinished: quoteUnfinished(trade),
    facts: quote(trade),
    sources: sources.length ? `\n\n来源：${links(sources)}` : '',
    markets: marketNames(markets) || '海外',
    product: isExample ? '同类产品' : goods[0].name,
    offered: isExample ? '对应型号' : goods[0].name,
  };
}

/** The business documents of a company, written from the user's trade. */
export const documentsFor = (company: Company, trade: Trade): KbChange[] =>
  isSeededTrade(trade) && company.site
    ? documentsOf(company)
    : Array.from(documents.matchAll(/^=== (.+)\n([^=]+)/gm), ([, slug, text = '']) => ({
        path: `/deliverables/${slug}.md`,
        content: fill(text, valuesFor(trade.company || company.name, trade)),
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
