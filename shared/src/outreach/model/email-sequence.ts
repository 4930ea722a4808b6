import type { OutreachEmailStep, OutreachEmailTone } from './email-step';

const step = (
  number: number,
  goal: string,
  tone: OutreachEmailTone,
  content_points: string[],
  constraints: string[],
): OutreachEmailStep => ({
  id: `email-step-${number}`,
  title: `第 ${number} 封`,
  goal,
  tone,
  content_points,
  constraints,
  notes: '',
  attachments: [],
});

/** The default sequence of a new assistant; a new copy for each call. */
export const buildDefaultOutreachEmailSteps = (): OutreachEmailStep[] => [
  step(
    1,
    '介绍身份和产品',
    'professional',
    [
      '开场一句话交代身份与主营',
      '点名客户所在市场的一个采购痛点',
      '一句话讲清差异化优势',
      '给一个低门槛的下一步',
    ],
    ['正文不超过 150 词', '不报价、不谈折扣、不承诺交期', '不用绝对化用语'],
  ),
  step(
    2,
    '补充案例和价值',
    'friendly',
    [
      '承接上一封，说明是补一条有用的信息',
      '给一个同类客户的真实合作场景',
      '补认证、验厂、合作品牌等背书',
      '把价值落到客户身上并提一个易答的问题',
    ],
    ['正文不超过 200 词', '案例只用真实可核实的类型与结果', '不重复首封的大段自我介绍'],
  ),
  step(
    3,
    '轻提醒 / 样品',
    'concise',
    [
      '一句话礼貌提醒前两封',
      '主动提出寄样品或提供目录报价',
      '只需回复感兴趣或暂不需要',
      '说明这是本次最后一次跟进',
    ],
    ['正文不超过 100 词', '不用施压或逼单话术', '样品资料不附加前置条件'],
  ),
];

export const OUTREACH_EMAIL_TONE_OPTIONS: readonly { value: OutreachEmailTone; label: string }[] = [
  { value: 'professional', label: '专业正式' },
  { value: 'friendly', label: '友好轻松' },
  { value: 'caring', label: '亲切关怀' },
  { value: 'concise', label: '简洁高效' },
];

/** Title and goal of each mail in the default sequence. */
export const OUTREACH_RECOMMENDED_EMAIL_FLOW: readonly Pick<OutreachEmailStep, 'title' | 'goal'>[] =
  buildDefaultOutreachEmailSteps().map(({ title, goal }) => ({ title, goal }));

const DEFAULT_NEW_EMAIL_STEP_POINTS = [
  '补充本阶段沟通目标与关键信息',
  '给出客户可行动的下一步建议',
  '引导客户回复或继续沟通',
];
export const DEFAULT_EMAIL_CONSTRAINTS: readonly string[] = [
  '邮件长度不超过150词',
  '避免使用过于销售化的语言',
];

/** The initial sequence for users who write the mails themselves. */
export const buildUnconfiguredTemplateEmailSteps = (): OutreachEmailStep[] => [
  step(1, '介绍身份和产品', 'professional', [], []),
];

/** A new mail that the user adds as number `n`, with general instructions. */
export const buildBlankEmailDesignerStep = (n: number): OutreachEmailStep => ({
  ...step(
    n,
    '补充信息并推进下一步沟通',
    'friendly',
    [...DEFAULT_NEW_EMAIL_STEP_POINTS],
    [...DEFAULT_EMAIL_CONSTRAINTS],
  ),
  id: `email-step-${Date.now()}`,
});
