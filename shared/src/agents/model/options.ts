// The options of the fields in an agent's form.
const asOptions = (labels: readonly string[]) => labels.map((label) => ({ value: label, label }));

export const AGENT_HEADCOUNT_OPTIONS = [
  { value: '1-10', label: '小企业（1-10人）' },
  { value: '11-50', label: '中小企业（11-50人）' },
  { value: '51-200', label: '中型企业（51-200人）' },
  { value: '201-500', label: '中大型企业（201-500人）' },
  { value: '501-1000', label: '大型企业（501-1000人）' },
  { value: '1001-5000', label: '超大型企业（1001-5000人）' },
  { value: '5001-10000', label: '集团企业（5001-10000人）' },
  { value: '10001+', label: '跨国集团（10001+人）' },
];
export const AGENT_CONTACT_CHANNEL_OPTIONS = [
  { value: 'email', label: '邮箱' },
  { value: 'linkedin', label: 'LinkedIn' },
  { value: 'whatsapp', label: 'WhatsApp' },
];
export const AGENT_TARGET_TITLE_OPTIONS = asOptions([
  '采购经理',
  '品类经理',
  '供应链经理',
  '寻源经理',
  '进口经理',
  '业务发展经理',
  '创始人',
  '运营总监',
  '管理层',
]);
export const AGENT_COMPANY_TYPE_OPTIONS = asOptions(['进口商', '经销商', '贸易商']);
/** Regions first. */
export const AGENT_COUNTRY_OPTIONS = asOptions(
  `北美 欧洲 东南亚 中东 拉美 非洲 大洋洲 美国 加拿大 墨西哥 巴西 阿根廷 智利 哥伦比亚 秘鲁 英国 德国 法国 意大利 西班牙
  荷兰 波兰 俄罗斯 土耳其 阿联酋 沙特阿拉伯 以色列 埃及 南非 尼日利亚 印度 日本 韩国 越南 泰国 印度尼西亚 马来西亚 新加坡
  菲律宾 澳大利亚 新西兰`.split(/\s+/),
);

export const AGENT_EMAIL_LENGTH_VALUES = ['short', 'medium', 'long'] as const;
export type AgentEmailLength = (typeof AGENT_EMAIL_LENGTH_VALUES)[number];
export const DEFAULT_AGENT_EMAIL_LENGTH: AgentEmailLength = 'medium';
export const AGENT_EMAIL_LENGTH_OPTIONS: { value: AgentEmailLength; label: string }[] = [
  { value: 'short', label: '短（约60 - 100词）' },
  { value: 'medium', label: '中（约100 - 180词）' },
  { value: 'long', label: '长（约180 - 280词）' },
];
export const AGENT_EMAIL_LANGUAGE_OPTIONS = [
  { value: 'auto', label: '根据客户地区自动选择语言' },
  { value: 'en', label: '英语' },
  { value: 'es', label: '西班牙语' },
  { value: 'fr', label: '法语' },
  { value: 'de', label: '德语' },
  { value: 'ja', label: '日语' },
  { value: 'ko', label: '韩语' },
  { value: 'ar', label: '阿拉伯语' },
  { value: 'pt', label: '葡萄牙语' },
  { value: 'ru', label: '俄语' },
];
export const AGENT_GENERIC_EMAIL_OPTIONS = [
  { value: 'true', label: '接受' },
  { value: 'false', label: '不接受' },
];
export const AGENT_EMAIL_VERIFICATION_OPTIONS = [
  { value: 'required', label: '需要' },
  { value: 'disabled', label: '不需要' },
];

/** The number of companies per run, for all users. */
export const AGENT_LEAD_COUNT_OPTIONS: readonly number[] = [5, 10];
/** Additional numbers for members of an organisation. */
const AGENT_ENTERPRISE_LEAD_COUNT_OPTIONS: readonly number[] = [20, 30, 40, 50];
export const AGENT_ALL_LEAD_COUNT_OPTIONS = [
  ...AGENT_LEAD_COUNT_OPTIONS,
  ...AGENT_ENTERPRISE_LEAD_COUNT_OPTIONS,
];
export const DEFAULT_TARGET_LEAD_COUNT = 5;

/** The default rule for each follow-up priority. */
export const DEFAULT_AGENT_PRIORITY = {
  p1: '行业高度匹配 + 决策人有效联系方式 + 无明显排他供应商',
  p2: '基本匹配但联系人决策权不明或渠道较少',
  p3: '匹配边缘、开发难度大、或仅有通用联系方式',
};
export const GRADE_LABELS = { p1: '重点跟进', p2: '常规跟进', p3: '持续观察' } as const;
export const AGENT_PRIORITY_ROWS = [
  { key: 'p1', label: GRADE_LABELS.p1, color: 'brand' },
  { key: 'p2', label: GRADE_LABELS.p2, color: 'yellow' },
  { key: 'p3', label: GRADE_LABELS.p3, color: 'muted' },
] as const;
