import type { ChatInterrupt, ChatMessage } from '@/conversation/types';

/** Messages of every kind, for the gallery and for tests. */
const ago = (minutes: number): string => new Date(Date.now() - minutes * 60_000).toISOString();
const base = { chat_id: 101, created_at: ago(4) };

const COLLECTED = `正在理解你的需求
---
检索海关进口记录
已扫描 1,240 条提单
---
筛选有采购负责人的公司
::匹配 **42 家**公司，其中 18 家有可用邮箱
+++`;

const TABLE_ANSWER = `已找到 **42 家**近一年从中国进口 LED 灯具的德国公司，其中 18 家有采购负责人的邮箱。下面是匹配度最高的五家：

| 公司 | 城市 | 近一年进口批次 | 匹配度 |
| --- | --- | ---: | :---: |
| Nordwind Leuchten GmbH | 汉堡 | 36 | **96** |
| Lichtwerk Berger KG | 慕尼黑 | 28 | 93 |
| Hansen & Söhne Elektro | 不来梅 | 22 | 90 |
| Rheinlicht Handels GmbH | 科隆 | 19 | 88 |
| Studio Kerzenhof | 柏林 | 11 | 85 |

### 建议的下一步

1. **先联系 Nordwind Leuchten**：他们的供应商合同在九月到期。
2. 给前五家各写一封开发信，突出 \`ENEC\` 认证与 30 天交期。
3. 对年进口额超过 100 万美元的公司先做背景调查。
`;

const OPEN_QUESTION: ChatInterrupt = {
  approval_scope: 'paid_tools_batch',
  approval_id: 'a-7',
  message: '将为 15 家公司查找决策人邮箱，预计消耗 30 小鱼干。是否继续？',
  options: [
    { label: '继续查找', value: 1, credit: 30 },
    { label: '先不用', value: 0 },
  ],
};
const ANSWERED_QUESTION: ChatInterrupt = {
  message: '你更看重哪一类买家？',
  options: [
    { label: '批发商', value: 1 },
    { label: '工程承包商', value: 2 },
  ],
  start_index: 0,
  resume_value: {
    type: 'selection',
    value: 2,
    approval_id: null,
    remember_today: false,
    resume_at: ago(3),
  },
  resumed_at: ago(3),
};

const card = JSON.stringify;
const CARDS = [
  card({ type: 'report', index: 0, key: 'reports/Nordwind 背景调查报告.md', updated_at: ago(2) }),
  card({
    type: 'chat_card',
    index: 99_999,
    card: { id: 31, title: '德国 LED 灯具进口商', status: '已完成', updated_at: ago(2) },
  }),
  card({
    type: 'company_basic',
    index: 99_999,
    company_basic: { id: 8, display_name: 'Nordwind Leuchten GmbH', updated_at: ago(2) },
  }),
  card({
    type: 'tendata',
    index: 99_999,
    company_name: 'Nordwind Leuchten GmbH',
    record: [{ id: 1 }, { id: 2 }],
  }),
];

export const exampleMessages = {
  question: { ...base, id: 1, type: 'USER', message: '帮我找德国近一年从中国进口 LED 灯具的公司' },
  longQuestion: {
    ...base,
    id: 2,
    type: 'USER',
    message:
      '我们是宁波的一家铝制筒灯工厂，月产能 8 万套，有 CE、RoHS 和 ENEC 认证。\n\n想找在当地有三家以上门店的连锁零售商，最好已经有从中国进口的记录，并且采购负责人可以用英文沟通。',
  },
  questionWithFiles: {
    ...base,
    id: 3,
    type: 'USER',
    message: '参考这些资料，给这两家公司写开发信',
    quotes: [
      { type: 'company_basic', id: 8, display_name: 'Nordwind Leuchten GmbH' },
      { type: 'company_basic', id: 9, display_name: 'Lichtwerk Berger KG' },
    ],
    files: [
      {
        key: 'chat/7/chat-file-1-0-a1.pdf',
        mime_type: 'application/pdf',
        origin_file_name: '2025 产品目录.pdf',
      },
      {
        source: 'kb',
        key: '',
        kb_path: 'company/profile.md',
        origin_file_name: '公司介绍与核心优势.md',
        mime_type: 'text/markdown',
        size_bytes: 18_432,
      },
      {
        source: 'report',
        key: 'reports/12.md',
        file_id: 12,
        origin_file_name: 'Nordwind Leuchten 背景调查报告',
        mime_type: 'text/markdown',
        size_bytes: 2_400_000,
      },
    ],
  },
  waiting: { ...base, id: 'local-1', type: 'USER', message: '再找 20 家奥地利的公司', waiting: true },
  failed: { ...base, id: 'local-2', type: 'USER', message: '再找 20 家奥地利的公司', failed: true },

  thinking: {
    ...base,
    id: 10,
    type: 'SYSTEM',
    message: '',
    thinking: true,
    created_at: ago(0.2),
    status: '正在理解你的需求\n---\n检索海关进口记录\n正在连接数据源\n已扫描 1,240 条提单，还剩 3 个港口',
  },
  finished: {
    ...base,
    id: 11,
    type: 'SYSTEM',
    message: TABLE_ANSWER,
    status: COLLECTED,
    thinking_seconds: 38,
    total_points: '12',
    points_details: [
      { title: '海关数据检索', points: -8 },
      { title: '联系人匹配', points: -4 },
    ],
    feedback_type: 'LIKE',
  },
  free: {
    ...base,
    id: 12,
    type: 'SYSTEM',
    message: '可以。RoHS 证书随货附一份复印件即可，原件留在工厂备查。',
    total_points: '0',
    points_details: [],
  },
  cards: {
    ...base,
    id: 13,
    type: 'SYSTEM',
    message: '背景调查已经完成，这家公司信用良好，近三年进口量稳定增长。',
    actions: CARDS,
    thinking_seconds: 64,
    status: '读取公司官网\n---\n核对海关记录\n---\n撰写报告\n+++',
  },
  answeredQuestion: {
    ...base,
    id: 14,
    type: 'SYSTEM',
    message: '好的，我会优先查找工程承包商，并排除没有进口记录的公司。',
    interrupts: [ANSWERED_QUESTION],
  },
  openQuestion: {
    ...base,
    id: 15,
    type: 'SYSTEM',
    message: '已经找到 15 家符合条件的公司。',
    interrupts: [OPEN_QUESTION],
  },
  error: { ...base, id: 16, type: 'ERROR', message: '' },
  violation: { ...base, id: 17, type: 'VIOLATION', message: '' },
  cancelled: {
    ...base,
    id: 18,
    type: 'CANCELLED',
    message: '德国市场的 LED 灯具进口商主要集中在汉堡与',
    status: '检索海关进口记录',
  },
  unreadable: { ...base, id: 19, type: 'SYSTEM', message: '这条记录的字段不符合约定。' },
} satisfies Record<string, ChatMessage>;
