import { ACCOUNTS, type AccountName } from '../account/seed';
import { DAY, HOUR, MINUTE } from '../core/clock';
import { defineData } from '../core/world';
import type { ChatRecord } from './records';

type Row = [name: string, latest: string, ago: number, more?: Partial<ChatRecord>];

/** A chat with this audience. */
const WITH_AUDIENCE = {
  agent_id: 7,
  agent_name: '欧洲灯具买家',
  agent_type: 'acquisition',
  agent_avatar_url: 'outreach_avatar_03',
};

/** Newest first; `latest` is the preview text in the chat list. */
const COMPLETE: Row[] = [
  [
    '德国 LED 灯具进口商',
    '已找到 42 家符合条件的公司，其中 31 家有采购负责人邮箱。',
    4 * MINUTE,
    { is_pinned: true, prospect_company_count: 42 },
  ],
  [
    'Nordwind Leuchten 背景调查',
    '报告已完成：公司真实存在，近一年持续从中国进口。',
    26 * MINUTE,
    { company_name: 'Nordwind Leuchten GmbH', report_count: 1 },
  ],
  [
    '欧洲灯具买家 · 每日结果',
    '今天新增 12 家潜在客户，已加入客户列表。',
    2 * HOUR,
    { ...WITH_AUDIENCE, prospect_company_count: 12 },
  ],
  [
    '给 Marisol 的报价跟进邮件',
    '邮件已改得更简短，结尾加上了交期承诺。',
    3 * HOUR,
    {
      inquirer_name: 'Marisol Vega',
      inquirer_position: 'Purchasing Manager',
      inquirer_company_name: 'Casa Brillante S.L.',
      inquirer_country: 'ES',
    },
  ],
  [
    '墨西哥五金工具市场分析',
    '墨西哥 2024 年五金工具进口额约 21 亿美元，主要来源为中国与美国。',
    5 * HOUR,
    { report_count: 1 },
  ],
  [
    'Hartwell & Finch 海关数据',
    '近 12 个月共 31 票提单，主要品类为 LED 灯具。',
    8 * HOUR,
    { company_name: 'Hartwell & Finch Ltd' },
  ],
  [
    '户外露营灯 北美渠道商',
    '正在等待确认：是否继续获取 15 家公司的联系人？',
    11 * HOUR,
    { prospect_company_count: 15 },
  ],
  ['展会名片整理（法兰克福）', '已识别 23 张名片，其中 4 张缺少邮箱。', 1 * DAY, { report_count: 2 }],
  ['优化产品目录的英文介绍', '第三段语气更自然的版本如下。', 1 * DAY + 3 * HOUR],
  [
    '波兰照明批发商名单',
    '共 31 家，按年采购额从高到低排列。',
    1 * DAY + 7 * HOUR,
    { prospect_company_count: 31 },
  ],
  [
    'Oriel Trading 交易风险评估',
    '综合风险：中。建议首单采用 30% 预付款。',
    2 * DAY,
    { company_name: 'Oriel Trading FZE', report_count: 1 },
  ],
  [
    '回复 Tomasz 关于认证的问题',
    '可以附上 CE 与 RoHS 证书，并说明 ENEC 正在办理。',
    2 * DAY + 5 * HOUR,
    {
      inquirer_name: 'Tomasz Zieliński',
      inquirer_company_name: 'Lumena Hurt Sp. z o.o.',
      inquirer_country: 'PL',
    },
  ],
  ['竞争对手价格对比', '三家同类供应商的 FOB 报价区间为 4.2–5.6 美元。', 3 * DAY],
  ['越南家居连锁采购周期', '预计下一次集中采购在 9 月下旬。', 3 * DAY + 6 * HOUR, { report_count: 1 }],
  ['智利太阳能灯经销商', '找到 9 家，其中 3 家在招募中国供应商。', 4 * DAY, { prospect_company_count: 9 }],
  ['整理客户异议与应对', '我把 12 条常见异议归为价格、交期、认证三类。', 5 * DAY],
  [
    'Bluefjord AS 采购负责人',
    '负责人为 Ingrid Solberg，职位 Head of Sourcing。',
    6 * DAY,
    { company_name: 'Bluefjord AS' },
  ],
  [
    '中东酒店工程灯具项目',
    '有 5 个在建项目公开招标，截止时间见下表。',
    7 * DAY,
    { prospect_company_count: 5 },
  ],
  ['开发信 A/B 版本', 'B 版主题更短，预计打开率更高。', 8 * DAY],
  [
    '加拿大五金连锁 Maplecrest',
    '官网显示其自有品牌灯具由三家亚洲工厂供货。',
    10 * DAY,
    { company_name: 'Maplecrest Hardware Inc.', report_count: 1 },
  ],
  ['RoHS 新规影响', '2025 年起新增两项限制物质，影响部分驱动电源。', 12 * DAY],
  ['南非矿灯分销商', '共 14 家，已排除无进口记录的公司。', 14 * DAY, { prospect_company_count: 14 }],
  ['意大利设计师灯具买手店', '名单已导出为表格。', 17 * DAY, { prospect_company_count: 22 }],
  ['付款方式谈判要点', '建议以信用证过渡，两单后改为 T/T。', 21 * DAY],
  [
    '日本 Aozora 商事背景调查',
    '公司信用良好，近三年营收稳定增长。',
    25 * DAY,
    { company_name: 'Aozora Shoji K.K.', report_count: 1 },
  ],
  ['包装破损索赔回复', '先致歉并提出补发，再说明改进后的包装测试。', 30 * DAY],
  ['秋季新品发布邮件', '共三封，间隔 4 天发送。', 38 * DAY],
  ['巴西进口关税查询', '税号 9405.42 的进口关税为 18%。', 47 * DAY],
  [
    '一个名字特别长的对话：帮我找出近两年从中国进口过铝制筒灯并且在当地有三家以上门店的连锁零售商',
    '已按条件筛出 6 家。',
    60 * DAY,
    { prospect_company_count: 6 },
  ],
  ['公司介绍润色', '更新后的公司介绍约 180 词。', 90 * DAY],
];

const OTHERS: Partial<Record<AccountName, Row[]>> = {
  quota: [
    ['法国园艺工具进口商', '找到 16 家公司。', 3 * HOUR, { prospect_company_count: 16 }],
    [
      'Jardin Clair 背景调查',
      '报告已完成。',
      2 * DAY,
      { company_name: 'Jardin Clair SARL', report_count: 1 },
    ],
  ],
  nopoints: [['荷兰花盆批发商', '小鱼干不足，任务已暂停。', 1 * DAY]],
  expired: [['英国宠物用品买家', '找到 11 家公司。', 12 * DAY, { prospect_company_count: 11 }]],
  admin: [
    ['团队本周线索汇总', '本周团队共新增 87 家潜在客户。', 5 * HOUR],
    ['意大利厨具进口商', '找到 24 家公司。', 1 * DAY, { prospect_company_count: 24 }],
    ['询盘分配建议', '按国家与品类分配的方案如下。', 4 * DAY],
  ],
  nophone: [['泰国文具经销商', '找到 8 家公司。', 1 * DAY, { prospect_company_count: 8 }]],
  password: [['演示：寻找美国买家', '找到 20 家公司。', 2 * DAY, { prospect_company_count: 20 }]],
  many: [
    ['德国照明市场全书', '全书已写好，共六十章，可以按目录查阅。', 2 * HOUR, { report_count: 1 }],
    ['展会拜访记录', '记录已整理成一份报告，没有分章。', 1 * DAY, { report_count: 1 }],
    ['欧洲五金批发商', '本次找到 50 家公司。', 20 * HOUR, { agent_id: 41, agent_type: 'acquisition' }],
    ['全球厨具买家', '本次找到 100 家公司。', 2 * DAY, { agent_id: 42, agent_type: 'acquisition' }],
    ['北美露营灯渠道', '可以开始找客了。', 3 * DAY, { agent_id: 43, agent_type: 'acquisition' }],
  ],
};

/** Owns the example chats of the landing page; has no sign-in. */
export const SHOWCASE = 'u-showcase';
/** Their messages are in `history/showcase.ts`. */
const EXAMPLES: Row[] = [
  [
    '法国太阳能灯进口商',
    '18 家里有 11 家可以直接联系到采购负责人。',
    20 * DAY,
    { prospect_company_count: 18 },
  ],
  ['Lumière du Sud 背景调查', '可以合作，首单建议收 30% 预付款。', 21 * DAY, { report_count: 1 }],
  [
    '每天一批北美宠物用品买家',
    '今天新增 9 家，已经去掉了前几天出现过的公司。',
    22 * DAY,
    { prospect_company_count: 9 },
  ],
  ['让采购当天回复的开发信', '改好了：第一句先说对方的难处，最后只问一个问题。', 23 * DAY],
  ['展会名片变成跟进计划', '23 位客户分成三组，今天先联系第一组的 6 位。', 24 * DAY],
  ['墨西哥五金工具市场', '值得进入，先从电动工具配件开始。', 25 * DAY, { report_count: 1 }],
];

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

export const chats = defineData('chats', ({ ago }): ChatRecord[] => {
  let id = 100;
  const chatsOf = (user_id: string, rows: Row[]) =>
    rows.map(([name, latest_message, age, more]) => ({
      ...newChat({ id: (id += 1), user_id, name }, ago(age)),
      created_at: ago(age + HOUR),
      latest_message,
      ...more,
    }));
  return [
    ...Object.entries({ complete: COMPLETE, ...OTHERS }).flatMap(([owner, rows]) =>
      chatsOf(ACCOUNTS[owner as AccountName].user_id, rows),
    ),
    // Other seeds and tests refer to chats by id. Ids are assigned in this order, so add new chats at the end.
    ...chatsOf(SHOWCASE, EXAMPLES),
  ];
});
