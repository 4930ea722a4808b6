import { ACCOUNTS, type AccountName } from '../account/seed';
import { DAY, HOUR, MINUTE } from '../core/clock';
import { defineData } from '../core/world';
import type { ChatRecord } from './records';

/** Owns the example chats of the landing page, whose messages are in `history/conversations.txt`; has no sign-in. */
export const SHOWCASE = 'u-showcase';

/**
 * The chats by owner, newest first: age, name, preview text in the chat list, number of found companies and of reports, and the
 * company in question. Other seeds and tests refer to chats by id. Ids are assigned in this order, so add new owners at the end.
 */
const CHATS: Partial<Record<AccountName | typeof SHOWCASE, string>> = {
  complete: `
4m|德国 LED 灯具进口商|已找到 42 家符合条件的公司，其中 31 家有采购负责人邮箱。|42
26m|Nordwind Leuchten 背景调查|报告已完成：公司真实存在，近一年持续从中国进口。||1|Nordwind Leuchten GmbH
2h|欧洲灯具买家 · 每日结果|今天新增 12 家潜在客户，已加入客户列表。|12
3h|给 Marisol 的报价跟进邮件|邮件已改得更简短，结尾加上了交期承诺。
5h|墨西哥五金工具市场分析|墨西哥 2024 年五金工具进口额约 21 亿美元，主要来源为中国与美国。||1
8h|Hartwell & Finch 海关数据|近 12 个月共 31 票提单，主要品类为 LED 灯具。|||Hartwell & Finch Ltd
11h|户外露营灯 北美渠道商|正在等待确认：是否继续获取 15 家公司的联系人？|15
1d|展会名片整理（法兰克福）|已识别 23 张名片，其中 4 张缺少邮箱。||2
27h|优化产品目录的英文介绍|第三段语气更自然的版本如下。
31h|波兰照明批发商名单|共 31 家，按年采购额从高到低排列。|31
2d|Oriel Trading 交易风险评估|综合风险：中。建议首单采用 30% 预付款。||1|Oriel Trading FZE
53h|回复 Tomasz 关于认证的问题|可以附上 CE 与 RoHS 证书，并说明 ENEC 正在办理。
3d|竞争对手价格对比|三家同类供应商的 FOB 报价区间为 4.2–5.6 美元。
78h|越南家居连锁采购周期|预计下一次集中采购在 9 月下旬。||1
4d|智利太阳能灯经销商|找到 9 家，其中 3 家在招募中国供应商。|9
5d|整理客户异议与应对|我把 12 条常见异议归为价格、交期、认证三类。
6d|Bluefjord AS 采购负责人|负责人为 Ingrid Solberg，职位 Head of Sourcing。|||Bluefjord AS
7d|中东酒店工程灯具项目|有 5 个在建项目公开招标，截止时间见下表。|5
8d|开发信 A/B 版本|B 版主题更短，预计打开率更高。
10d|加拿大五金连锁 Maplecrest|官网显示其自有品牌灯具由三家亚洲工厂供货。||1|Maplecrest Hardware Inc.
12d|RoHS 新规影响|2025 年起新增两项限制物质，影响部分驱动电源。
14d|南非矿灯分销商|共 14 家，已排除无进口记录的公司。|14
17d|意大利设计师灯具买手店|名单已导出为表格。|22
21d|付款方式谈判要点|建议以信用证过渡，两单后改为 T/T。
25d|日本 Aozora 商事背景调查|公司信用良好，近三年营收稳定增长。||1|Aozora Shoji K.K.
30d|包装破损索赔回复|先致歉并提出补发，再说明改进后的包装测试。
38d|秋季新品发布邮件|共三封，间隔 4 天发送。
47d|巴西进口关税查询|税号 9405.42 的进口关税为 18%。
60d|一个名字特别长的对话：帮我找出近两年从中国进口过铝制筒灯并且在当地有三家以上门店的连锁零售商|已按条件筛出 6 家。|6
90d|公司介绍润色|更新后的公司介绍约 180 词。`,
  quota: `
3h|法国园艺工具进口商|找到 16 家公司。|16
2d|Jardin Clair 背景调查|报告已完成。||1|Jardin Clair SARL`,
  nopoints: `
1d|荷兰花盆批发商|小鱼干不足，任务已暂停。`,
  expired: `
12d|英国宠物用品买家|找到 11 家公司。|11`,
  admin: `
5h|团队本周线索汇总|本周团队共新增 87 家潜在客户。
1d|意大利厨具进口商|找到 24 家公司。|24
4d|询盘分配建议|按国家与品类分配的方案如下。`,
  nophone: `
1d|泰国文具经销商|找到 8 家公司。|8`,
  password: `
2d|演示：寻找美国买家|找到 20 家公司。|20`,
  many: `
2h|德国照明市场全书|全书已写好，共六十章，可以按目录查阅。||1
1d|展会拜访记录|记录已整理成一份报告，没有分章。||1
20h|欧洲五金批发商|本次找到 50 家公司。
2d|全球厨具买家|本次找到 100 家公司。
3d|北美露营灯渠道|可以开始找客了。`,
  [SHOWCASE]: `
20d|法国太阳能灯进口商|18 家里有 11 家可以直接联系到采购负责人。|18
21d|Lumière du Sud 背景调查|可以合作，首单建议收 30% 预付款。||1
22d|每天一批北美宠物用品买家|今天新增 9 家，已经去掉了前几天出现过的公司。|9
23d|让采购当天回复的开发信|改好了：第一句先说对方的难处，最后只问一个问题。
24d|展会名片变成跟进计划|23 位客户分成三组，今天先联系第一组的 6 位。
25d|墨西哥五金工具市场|值得进入，先从电动工具配件开始。||1`,
};

/** Further data of some chats, by name. */
const DETAILS: Partial<Record<string, Partial<ChatRecord>>> = {
  '德国 LED 灯具进口商': { is_pinned: true },
  '欧洲灯具买家 · 每日结果': {
    agent_id: 7,
    agent_name: '欧洲灯具买家',
    agent_type: 'acquisition',
    agent_avatar_url: 'outreach_avatar_03',
  },
  '给 Marisol 的报价跟进邮件': {
    inquirer_name: 'Marisol Vega',
    inquirer_position: 'Purchasing Manager',
    inquirer_company_name: 'Casa Brillante S.L.',
    inquirer_country: 'ES',
  },
  '回复 Tomasz 关于认证的问题': {
    inquirer_name: 'Tomasz Zieliński',
    inquirer_company_name: 'Lumena Hurt Sp. z o.o.',
    inquirer_country: 'PL',
  },
  欧洲五金批发商: { agent_id: 41, agent_type: 'acquisition' },
  全球厨具买家: { agent_id: 42, agent_type: 'acquisition' },
  北美露营灯渠道: { agent_id: 43, agent_type: 'acquisition' },
};

export function newChat(record: Pick<ChatRecord, 'id' | 'user_id' | 'name'>, at: string): ChatRecord {
  return {
    created_at: at,
    updated_at: at,
    last_message_created_at: at,
    latest_message: '',
    is_pinned: false,
    agent_id: null,
    agent_name: null,
    agent_type: null,
    agent_avatar_url: null,
    inquirer_name: null,
    inquirer_position: null,
    inquirer_company_name: null,
    inquirer_country: null,
    company_name: null,
    prospect_company_count: 0,
    report_count: 0,
    contacts_auto_approve_before: null,
    contacts_auto_reject_before: null,
    background_check_auto_approve_before: null,
    background_check_auto_reject_before: null,
    ...record,
  };
}

const UNITS: Record<string, number> = { m: MINUTE, h: HOUR, d: DAY };

export const chats = defineData('chats', ({ ago }): ChatRecord[] => {
  let id = 100;
  return Object.entries(CHATS).flatMap(([owner, rows]) =>
    rows
      .trim()
      .split('\n')
      .map((row) => {
        const [since = '', name = '', latest_message = '', companies, reports, company] = row.split('|');
        const age = Number.parseInt(since) * (UNITS[since.at(-1) ?? ''] ?? DAY);
        const user_id = owner === SHOWCASE ? SHOWCASE : ACCOUNTS[owner as AccountName].user_id;
        return {
          ...newChat({ id: (id += 1), user_id, name }, ago(age)),
          created_at: ago(age + HOUR),
          latest_message,
          prospect_company_count: Number(companies || 0),
          report_count: Number(reports || 0),
          company_name: company ?? null,
          ...DETAILS[name],
        };
      }),
  );
});
