import type { Query } from '@/core/http';
import { toSearchQuery } from '@/platform/search-query';

/** The board's filter. Lists hold the chosen values, dates are "2026-03-07", texts are unmodified user input. */
export interface OutreachPoolFilter {
  poolStatuses: string[];
  adviceStates: string[];
  todoStates: string[];
  missionStates: string[];
  progressStates: string[];
  enrolledFrom: string;
  enrolledTo: string;
  prospectStatuses: string[];
  companyNameKeyword: string;
  industryKeyword: string;
  countryCodes: string[];
  employeeSizes: string[];
  priorities: string[];
  tagIds: number[];
  contactMining: string[];
  contactChannels: string[];
}
export const EMPTY_OUTREACH_POOL_FILTER: OutreachPoolFilter = {
  poolStatuses: [],
  adviceStates: [],
  todoStates: [],
  missionStates: [],
  progressStates: [],
  enrolledFrom: '',
  enrolledTo: '',
  prospectStatuses: [],
  companyNameKeyword: '',
  industryKeyword: '',
  countryCodes: [],
  employeeSizes: [],
  priorities: [],
  tagIds: [],
  contactMining: [],
  contactChannels: [],
};

type Options = readonly { value: string; label: string }[];
export const POOL_STATUS_FILTER_OPTIONS: Options = [
  { value: 'pending_approval', label: '待审批' },
  { value: 'in_progress', label: '已审批' },
  { value: 'paused', label: '暂停' },
];
export const POOL_TODO_FILTER_OPTIONS: Options = [
  { value: 'with_todo', label: '有待办事项' },
  { value: 'no_todo', label: '无待办事项' },
];
export const POOL_MISSION_FILTER_OPTIONS: Options = [
  { value: 'with_mission', label: '有活跃任务' },
  { value: 'no_mission', label: '无活跃任务' },
];
export const POOL_PROGRESS_FILTER_OPTIONS: Options = [
  { value: 'not_reached', label: '未触达' },
  { value: 'email_sent', label: '已发送邀请/开发信' },
  { value: 'connected', label: '已建联' },
  { value: 'awaiting_response', label: '待回应' },
];
export const POOL_ADVICE_FILTER_OPTIONS: Options = [
  { value: 'handoff', label: '人工接管' },
  { value: 'new_in_pool', label: '新加入触达池' },
  { value: 'continue_outreach', label: '计划继续触达' },
  { value: 'return_to_sea', label: '建议退回公海' },
];
export const PROSPECT_LIFECYCLE_STATUS_OPTIONS: Options = [
  { value: 'pending_outreach', label: '待规划' },
  { value: 'agent_following', label: '智能体跟进中' },
  { value: 'awaiting_human', label: '待人工跟进' },
  { value: 'connected', label: '已建联' },
  { value: 'paused', label: '已暂停' },
];

type Field = keyof OutreachPoolFilter;
const POOL_STATUS_DIMENSION_LABEL = '触达池状态';
/** Groups the fields into the conditions that the user sees. */
const OUTREACH_POOL_FILTER_DIMENSIONS: [label: string, ...fields: Field[]][] = [
  [POOL_STATUS_DIMENSION_LABEL, 'poolStatuses'],
  ['触达建议', 'adviceStates'],
  ['待办事项', 'todoStates'],
  ['活跃任务', 'missionStates'],
  ['触达进度', 'progressStates'],
  ['加入触达池时间', 'enrolledFrom', 'enrolledTo'],
  ['潜客状态', 'prospectStatuses'],
  ['公司名称/域名', 'companyNameKeyword'],
  ['核心产业', 'industryKeyword'],
  ['国家/地区', 'countryCodes'],
  ['企业规模', 'employeeSizes'],
  ['匹配度', 'priorities'],
  ['标签', 'tagIds'],
  ['关键联系人·挖掘状态', 'contactMining'],
  ['关键联系人·联系方式', 'contactChannels'],
];
const isSet = (value: OutreachPoolFilter[Field]): boolean =>
  (typeof value === 'string' ? value.trim() : value).length > 0;

export const listOutreachPoolFilterDimensions = (filter: OutreachPoolFilter): string[] =>
  OUTREACH_POOL_FILTER_DIMENSIONS.filter(([, ...fields]) => fields.some((field) => isSet(filter[field]))).map(
    ([label]) => label,
  );
export const isOutreachPoolFilterActive = (filter: OutreachPoolFilter): boolean =>
  listOutreachPoolFilterDimensions(filter).length > 0;
/** Counts the active conditions except the status, which has its own tabs. */
export const countOutreachAdvancedFilterDimensions = (filter: OutreachPoolFilter): number =>
  listOutreachPoolFilterDimensions(filter).filter((label) => label !== POOL_STATUS_DIMENSION_LABEL).length;

/** Ignores the order of chosen values. */
export const isSameOutreachPoolFilter = (a: OutreachPoolFilter, b: OutreachPoolFilter): boolean =>
  OUTREACH_POOL_FILTER_DIMENSIONS.flatMap(([, ...fields]) => fields).every((field) => {
    const [one, other] = [a[field], b[field]];
    if (typeof one === 'string' || typeof other === 'string') return one === other;
    const values = new Set<string | number>(other);
    return one.length === other.length && one.every((value) => values.has(value));
  });

/** The start or end of a day in the device's time zone; undefined if the text is not a valid date. */
function localDayBoundaryIso(day: string, isEnd: boolean): string | undefined {
  const text = day.trim();
  const date = new Date(`${text}T${isEnd ? '23:59:59.999' : '00:00:00.000'}`);
  return /^\d{4}-\d{2}-\d{2}$/.test(text) && !Number.isNaN(date.getTime()) ? date.toISOString() : undefined;
}

/** The service's query parameters; `workbenchParams` drops empty ones. */
export const buildOutreachPoolFilterQuery = (filter: OutreachPoolFilter): Query => ({
  pool_status: filter.poolStatuses,
  advice_states: filter.adviceStates,
  todo_states: filter.todoStates,
  mission_states: filter.missionStates,
  progress_states: filter.progressStates,
  enrolled_from: localDayBoundaryIso(filter.enrolledFrom, false),
  enrolled_to: localDayBoundaryIso(filter.enrolledTo, true),
  status: filter.prospectStatuses,
  company_name: toSearchQuery(filter.companyNameKeyword) ?? '',
  industry: filter.industryKeyword.trim(),
  country_codes: filter.countryCodes.map((code) => code.toLowerCase()),
  employee_sizes: filter.employeeSizes,
  priorities: filter.priorities.map((priority) => priority.toUpperCase()),
  tag_ids: filter.tagIds,
  // The options are those of the prospects' filter, which has its own name for this value.
  key_contact_statuses: filter.contactMining.map((state) =>
    state === 'mined_success' ? 'has_contacts' : state,
  ),
  contact_channels: filter.contactChannels,
});
