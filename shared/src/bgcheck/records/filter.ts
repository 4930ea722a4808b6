export const SOURCE_OPTIONS = [
  { value: 'all', label: '全部来源' },
  { value: 'info', label: '查信息' },
  { value: 'card', label: '上传名片' },
  { value: 'sheet', label: '文件导入' },
  { value: 'prospect', label: '潜客背调' },
  { value: 'file', label: '历史 / AI 报告' },
] as const;

export const STATUS_OPTIONS = [
  { value: 'all', label: '全部状态' },
  { value: 'active', label: '进行中' },
  { value: 'succeeded', label: '已完成' },
  { value: 'failed', label: '失败' },
  { value: 'canceled', label: '已取消' },
] as const;

/** The filter of the records, applied by the service. */
export interface CompanyRecordFilter {
  source: (typeof SOURCE_OPTIONS)[number]['value'];
  status: (typeof STATUS_OPTIONS)[number]['value'];
}
export const EMPTY_COMPANY_RECORD_FILTER: CompanyRecordFilter = { source: 'all', status: 'all' };

export const countActiveFilters = ({ source, status }: CompanyRecordFilter): number =>
  Number(source !== 'all') + Number(status !== 'all');
