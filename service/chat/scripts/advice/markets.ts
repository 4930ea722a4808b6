import { findMarkets } from '../../../prospects/markets';
import { strengthsText } from '../../../trade/sentences';
import { countryOf } from './countries';
import { searchRequest, type Question, type Answers } from './topic';

/** What buyers of the named countries care about. */
function describeBuyers(question: Question): string {
  const { markets, trade, goods } = question;
  const [first] = markets;
  if (!first)
    return `各国差别很大，先说出国家，我再讲具体的，例如“德国买家在意什么”。不论哪里，${goods}的买家都会先问三件事：到岸价、交期、证书。`;
  const lines = markets.slice(0, 3).map((market) => {
    const { values, papers } = countryOf(market);
    return `- **${market.name}**：看重${values}。${papers}。`;
  });
  return `${lines.join('\n')}

第一封邮件可以先讲你的强项：${strengthsText(trade)}。想直接开始，就说${searchRequest(question, first.name)}。`;
}

/** Recommends a country to begin with: the only one in question, or a choice of up to three. */
function proposeCountry(question: Question): string {
  const { goods, text, trade } = question;
  const markets = question.markets.length ? question.markets : trade.markets;
  const [only] = markets;
  if (only && markets.length === 1)
    return `先从${only.name}的中小批发商开始，他们决定快，首单几百件就能谈。

1. 找 5–10 家在进口${goods}的公司：${searchRequest(question, only.name)}。
2. 备好当地要的文件：${countryOf(only).papers}。
3. 每家写一封短邮件，只推 2–3 款。`;
  const named = /欧/.test(text) ? findMarkets('德国、荷兰、波兰') : question.markets.slice(0, 3);
  // Countries that the chat has named already are no news.
  const known = question.requests.slice(1).flatMap(findMarkets);
  const others = findMarkets('德国、美国、阿联酋、荷兰、墨西哥').filter((market) => !known.includes(market));
  const choices = named.length ? named : others.slice(0, 3);
  const lines = choices.map((market) => `**${market.name}**：看重${countryOf(market).values}`);
  const first = choices[0]?.name ?? '德国';
  return `先只选一个国家做透，${goods}可以从这几个里挑：

${lines.map((line) => `- ${line}`).join('\n')}

拿不准就从${first}试起：${searchRequest(question, first)}，两周内看有几家回复，再决定要不要换。`;
}

export const MARKET_TOPICS = {
  country: proposeCountry,
  customers: describeBuyers,
  channels: `按单量和耐心来选：

- **进口商、批发商**：一次买得多，自己有仓库，决定快，适合第一批客户。
- **经销商、代理商**：替你在当地卖，要谈区域和最低采购量。
- **连锁零售、超市**：量最大，但要验厂、条码和 60 天账期，有两三家稳定客户以后再谈。
- **线上卖家**：单量小、换款快，小单可以加一点价来接，当作试销。`,
} satisfies Answers;
