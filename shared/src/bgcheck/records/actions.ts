import { isBeforeQueue, isRepeatable } from '../rules/active';
import { CARD_RECOGNITION_PLACEHOLDER_NAME, type BackgroundCheckRecord } from '../types';

export type RecordAction =
  | 'confirm'
  /** Cancels a whole task: business cards that are being read or wait for the user's confirmation. */
  | 'cancel_task'
  /** Cancels a single company in the queue. */
  | 'cancel'
  | 'report'
  | 'chat'
  | 'retry'
  | 'prospect'
  | 'delete';

export const ACTION_LABELS: { readonly [Action in RecordAction]: string } = {
  confirm: '确认',
  cancel_task: '取消',
  cancel: '取消',
  report: '查看报告',
  chat: '查看原对话',
  retry: '重试',
  prospect: '查看潜客',
  delete: '删除',
};

export const recordChatId = ({ chat_id }: BackgroundCheckRecord): number | null =>
  typeof chat_id === 'number' && chat_id > 0 ? chat_id : null;

export const companyRecordProspectId = ({
  prospect_company_basic_id: id,
}: BackgroundCheckRecord): number | null => (Number.isInteger(id) && Number(id) > 0 ? Number(id) : null);

/** Only records of a task can be cancelled or retried, not reports written in a chat. */
const hasTask = ({ origin, task_id }: BackgroundCheckRecord): boolean =>
  origin === 'task' && typeof task_id === 'number';

const canCancelCompanyRecord = (record: BackgroundCheckRecord): boolean =>
  hasTask(record) && !isBeforeQueue(record) && typeof record.seq === 'number' && record.status === 'pending';

const canRetryCompanyRecord = (record: BackgroundCheckRecord): boolean =>
  hasTask(record) && record.company_name !== CARD_RECOGNITION_PLACEHOLDER_NAME && isRepeatable(record.status);

const canCancelCompanyRecordTask = (record: BackgroundCheckRecord): boolean =>
  hasTask(record) && isBeforeQueue(record);

const canDeleteCompanyRecord = (record: BackgroundCheckRecord): boolean =>
  !isBeforeQueue(record) && ['succeeded', 'failed', 'canceled', 'skipped'].includes(record.status);

/** The action on a record's button. */
export function companyRecordPrimaryAction(record: BackgroundCheckRecord): RecordAction | null {
  if (canCancelCompanyRecordTask(record))
    return record.task_status === 'awaiting_confirm' ? 'confirm' : 'cancel_task';
  if (canCancelCompanyRecord(record)) return 'cancel';
  if (record.status === 'succeeded') {
    if (record.report_key) return 'report';
    return recordChatId(record) ? 'chat' : null;
  }
  return canRetryCompanyRecord(record) ? 'retry' : null;
}

/** The actions in a record's menu. */
export function companyRecordMenuActions(record: BackgroundCheckRecord): RecordAction[] {
  const rules: [RecordAction, boolean][] = [
    ['report', record.status === 'succeeded' && Boolean(record.report_key)],
    ['retry', canRetryCompanyRecord(record)],
    ['cancel_task', canCancelCompanyRecordTask(record)],
    ['cancel', canCancelCompanyRecord(record)],
    ['prospect', companyRecordProspectId(record) !== null],
    ['chat', recordChatId(record) !== null],
    ['delete', canDeleteCompanyRecord(record)],
  ];
  return rules.filter(([, isAvailable]) => isAvailable).map(([action]) => action);
}
