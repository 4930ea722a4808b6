import { ACCOUNTS } from '../account/seed';
import { DAY, HOUR } from '../core/clock';
import { defineData } from '../core/world';
import { emailStep as step } from './email-step';
import type { AgentRecord } from './records';

const PROFILE =
  '在欧洲、美洲、中东和南非经营照明产品的进口商和批发商，员工 500 人以内，有采购或品类负责人的邮箱。';
const SIGNATURE = '<p>Lin Zhiyuan<br>Lanche Lighting, Ningbo</p>';

const STEPS = [
  step(
    1,
    '介绍身份和产品',
    'professional',
    ['交代身份与主营', '点名客户市场的一个采购痛点'],
    ['正文不超过 150 词'],
  ),
  step(
    2,
    '补充案例和价值',
    'friendly',
    ['给一个同类客户的合作场景', '提一个易答的问题'],
    ['正文不超过 200 词'],
  ),
  step(3, '轻提醒 / 样品', 'concise', ['主动提出寄样品', '说明这是最后一次跟进'], ['正文不超过 100 词']),
];

/** Complete settings of an outreach assistant; `more` overrides individual fields, section by section. */
const assistantSettings = (more: Record<string, object> = {}) => {
  const defaults: Record<string, object> = {
    email: {
      signature: SIGNATURE,
      product_images: [],
      first_email_image: false,
      quote_previous: true,
      email_designer: { authoring_mode: 'points', steps: STEPS },
    },
    sender: { sender_name: 'Lin Zhiyuan', sender_title: 'Sales Manager', value_props: '7 天出样，30 天交货' },
    company: { company_name: '澜策照明' },
    prospect: {
      sea_group_ids: [2],
      target_products: ['LED 灯具'],
      target_profile_description: PROFILE,
      targeting: {
        mode: 'profile',
        countries: [],
        company_types: [],
        contact_requirements: ['email_verified'],
      },
    },
    schedule: {
      enabled: true,
      timezone: 'Asia/Shanghai',
      workdays: [1, 2, 3, 4, 5],
      work_hours: '09:00-18:00',
      execution_mode: 'semi_auto',
      pool_capacity: 50,
      linkedin_account_id: null,
      email_account_id: 1,
      channels: ['email'],
    },
    copy_policy: { talking_hooks: [], send_preferences: [], send_prohibitions: [] },
  };
  return Object.fromEntries(
    Object.entries(defaults).map(([name, section]) => [name, { ...section, ...more[name] }]),
  );
};

/** Audiences of the account `many`. */
const AUDIENCES_OF_MANY: [
  name: string,
  avatar: string,
  markets: string,
  products: string,
  more?: Partial<AgentRecord>,
][] = [
  [
    '欧洲五金批发商',
    'outreach_avatar_02',
    '德国、法国、波兰',
    '五金工具',
    { schedule_enabled: true, schedule_cron: '30 8 * * 1-5', schedule_chat_id: 142 },
  ],
  ['全球厨具买家', '🍳', '美国,英国,德国,日本,巴西', '厨具/餐具', { schedule_chat_id: 143 }],
  ['北美露营灯渠道', '🏕️', '美国、加拿大', '露营灯', { schedule_chat_id: 144 }],
  ['中东家居进口商', '🛋️', '阿联酋', '家居'],
  ['还没想好找谁', '🤝', '', ''],
  // The chat of its runs has been deleted.
  ['英国园艺连锁', '🌱', '英国', '园艺工具', { schedule_chat_id: 9998 }],
];

export const agents = defineData('agents', ({ ago }): AgentRecord[] => {
  const outreachAssistant = (
    id: number,
    name: string,
    avatar_url: string,
    more: Partial<AgentRecord>,
  ): AgentRecord => ({
    id,
    user_id: ACCOUNTS.complete.user_id,
    agent_type: 'linkedin_outreach',
    name,
    avatar_url,
    description: '',
    prompt_slots: assistantSettings(),
    schedule_enabled: true,
    schedule_cron: '0 9 * * 1-5',
    schedule_chat_id: null,
    created_at: ago(30 * DAY),
    updated_at: ago(2 * HOUR),
    ...more,
  });
  const audience = (id: number, name: string, avatar_url: string, more: Partial<AgentRecord>): AgentRecord =>
    outreachAssistant(id, name, avatar_url, {
      agent_type: 'acquisition',
      schedule_cron: '0 9 * * *',
      ...more,
    });
  return [
    audience(7, '欧洲灯具买家', 'outreach_avatar_03', {
      description: '每天寻找欧洲的灯具进口商',
      prompt_slots: {
        seller: {
          company_name: '澜策照明',
          main_products: 'LED 灯具',
          selling_points: '7 天出样，CE 与 RoHS 齐全',
        },
        icp: {
          countries: '德国,西班牙,波兰',
          company_types: ['进口商', '批发商'],
          headcount_ranges: ['11-50', '51-200'],
          purchased_products: 'LED 灯具',
          extra_description: '近一年从中国进口过灯具',
        },
        priority: { p1: '近三个月有进口记录', p2: '近一年有进口记录', p3: '其他' },
        run: { target_lead_count: 20 },
        contact_policy: {
          enabled: true,
          accepted_channels: ['email'],
          target_titles: ['采购经理'],
          allow_generic_email: false,
          email_verification: 'required',
        },
        // The format of older agents: without a switch, and with a word limit.
        email_style: {
          outreach_target: '约一次样品沟通',
          tone_notes: '简洁',
          language: 'en',
          max_words: 120,
        },
        autofill_meta: { source_url: 'https://lanche.example' },
      },
      schedule_chat_id: 103,
    }),
    audience(8, '北美户外渠道', '🏕️', {
      description: '每月一次，寻找北美的露营灯渠道商',
      prompt_slots: {
        seller: { company_name: '澜策照明', main_products: '露营灯' },
        // An older separator; the editor uses commas.
        icp: { countries: '美国、加拿大', headcount_ranges: ['51-200'], purchased_products: '户外照明' },
        contact_policy: { enabled: false },
      },
      schedule_cron: '0 9 15 * *',
      created_at: ago(12 * DAY),
    }),
    audience(10, '中东工程照明', '🏗️', {
      description: '',
      prompt_slots: {
        seller: { main_products: '筒灯、磁吸轨道灯' },
        icp: { countries: '阿联酋、沙特阿拉伯、卡塔尔', company_types: ['进口商', '经销商', '工程商'] },
        contact_policy: { enabled: true },
      },
      schedule_enabled: false,
      created_at: ago(3 * DAY),
      updated_at: ago(3 * DAY),
    }),
    ...AUDIENCES_OF_MANY.map(([name, avatar, markets, products, more], index) =>
      audience(41 + index, name, avatar, {
        user_id: ACCOUNTS.many.user_id,
        prompt_slots: markets
          ? {
              seller: { main_products: products },
              icp: { countries: markets, company_types: ['进口商'] },
              run: { target_lead_count: 10 },
            }
          : {},
        schedule_enabled: false,
        created_at: ago((40 - index) * DAY),
        ...more,
      }),
    ),
    // Belongs to a colleague; administrators can view it.
    audience(9, '法国家居买家', '🛒', {
      user_id: ACCOUNTS.quota.user_id,
      description: '法国的家居连锁与进口商',
      prompt_slots: {
        seller: { company_name: '海川家居', main_products: '藤编家具' },
        icp: {
          countries: '法国',
          company_types: ['进口商', '连锁店'],
          headcount_ranges: ['51-200'],
          purchased_products: '户外家具',
        },
        run: { target_lead_count: 30 },
        email_style: { enabled: false },
      },
      schedule_enabled: false,
      created_at: ago(20 * DAY),
    }),
    outreachAssistant(21, 'Luna', 'outreach_avatar_01', { description: '跟进欧洲照明批发商' }),
    outreachAssistant(22, 'Theo', 'outreach_avatar_07', {
      description: '北美户外渠道',
      schedule_enabled: false,
      // Follows all prospects, in the buyers' time zone.
      prompt_slots: assistantSettings({
        prospect: { sea_group_ids: [] },
        schedule: { enabled: false, timezone: 'America/New_York', pool_capacity: 120 },
      }),
      created_at: ago(26 * DAY),
    }),
    outreachAssistant(23, 'Mara', 'outreach_avatar_09', {
      description: '法国与比荷卢的批发商',
      // Its mailbox has expired and can be replaced; its mail texts are in the older format.
      prompt_slots: assistantSettings({
        email: {
          email_designer: undefined,
          first_email_templates: ['Subject: LED luminaires from Ningbo\n\nHello,\nwe make LED luminaires.'],
          follow_up_email_templates: ['Just following up on my last mail.'],
        },
        schedule: { email_account_id: 3 },
      }),
      created_at: ago(40 * DAY),
    }),
    outreachAssistant(24, 'Kai', 'outreach_avatar_11', {
      description: '新助手，还没有客户',
      // Works around the clock.
      prompt_slots: assistantSettings({
        schedule: { execution_mode: 'full_auto', work_hours: '09:00-09:00' },
      }),
      created_at: ago(DAY),
    }),
    outreachAssistant(31, 'Iris', 'outreach_avatar_05', {
      user_id: ACCOUNTS.admin.user_id,
      description: '意大利厨具进口商',
      prompt_slots: assistantSettings({ schedule: { email_account_id: null } }),
    }),
    outreachAssistant(32, 'Nico', 'outreach_avatar_12', {
      user_id: ACCOUNTS.quota.user_id,
      description: '法国家居连锁',
      prompt_slots: assistantSettings({ schedule: { email_account_id: null } }),
      created_at: ago(35 * DAY),
    }),
  ];
});
