import type { OutreachEmailRecord } from '../../model/email-record';

/** The tabs of the list. */
export const EMAIL_RECORD_STATUS_TABS = [
  { key: 'all', label: '全部' },
  { key: 'unread', label: '未读' },
  { key: 'delivered', label: '送达' },
  { key: 'opened', label: '打开' },
  { key: 'replied', label: '回复' },
  { key: 'bounced', label: '退信' },
] as const;

/** The options of the status filter. */
export const EMAIL_RECORD_STATUS_OPTIONS = [
  { value: 'all', label: '全部' },
  { value: 'unread', label: '仅未读回复' },
  { value: 'delivered', label: '已送达' },
  { value: 'unopened', label: '未打开' },
  { value: 'opened', label: '已打开' },
  { value: 'replied', label: '已回复' },
  { value: 'bounced', label: '退信' },
  { value: 'failed', label: '发送失败' },
] as const;

/** Whether the mail could not be sent; bounced mails were sent. */
export const hasFailed = ({ step_status }: OutreachEmailRecord): boolean =>
  step_status?.toUpperCase() === 'FAILED';
