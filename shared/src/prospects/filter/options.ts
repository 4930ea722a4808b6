import type { FilterOption } from '../data/countries';

/** Selects companies without a group. "Sea" stands for 公海, the user's groups of companies. */
export const UNGROUPED_SEA_FILTER_ID = 0;

const options = (...pairs: [value: string, label: string][]): readonly FilterOption[] =>
  pairs.map(([value, label]) => ({ value, label }));

export const PRIORITY_FILTER_OPTIONS = options(['p1', '重点跟进'], ['p2', '常规跟进'], ['p3', '持续观察']);
export const CONTACT_MINING_FILTER_OPTIONS = options(
  ['mined_success', '成功获取'],
  ['not_mined', '未挖掘'],
  ['no_contacts', '无关键联系人'],
);
export const CONTACT_CHANNEL_FILTER_OPTIONS = options(
  ['email', '邮箱'],
  ['facebook', 'facebook'],
  ['linkedin', 'linkedin'],
  ['twitter', 'twitter'],
  ['crunchbase', 'crunchbase'],
  ['instagram', 'instagram'],
  ['whatsapp', 'whatsapp'],
);
export const BACKGROUND_CHECK_FILTER_OPTIONS = options(['unchecked', '未背调'], ['checked', '已有报告']);
export const OUTREACH_RETURN_FILTER_OPTIONS = options(['returned', '已退回'], ['not_returned', '未退回']);
