import { RowList } from '@/design/screen';
import type { BackgroundCheckRecord } from '../types';
import { companyRecordProspectId, recordChatId, type RecordAction } from './actions';
import { CompanyRecordRow } from './CompanyRecordRow';
import styles from './records.module.css';
import { useTaskActions } from './use-task-actions';

interface CompanyRecordListProps {
  records: readonly BackgroundCheckRecord[];
  onOpenReport: (reportKey: string, companyName: string, chatId: number | null) => unknown;
  onOpenProspect: (prospectId: number, companyName: string) => unknown;
  onOpenChat: (chatId: number, companyName: string, reportKey: string | null) => unknown;
  /** Opens the confirmation of companies read from a card. */
  onConfirmTask: (taskId: number) => unknown;
  onDeleteRecord: (record: BackgroundCheckRecord) => unknown;
  /** Checks a single company of a task again. */
  onCheckAgain: (record: BackgroundCheckRecord, email?: string | null) => unknown;
  /** Called after a cancel or retry. The row stays busy until it resolves. */
  onChanged: () => unknown;
}

/** The list of background checks with the available actions. */
export function CompanyRecordList(props: CompanyRecordListProps) {
  const { records, onOpenReport, onOpenProspect, onOpenChat, onConfirmTask, onDeleteRecord } = props;
  const taskActions = useTaskActions(props.onChanged, props.onCheckAgain);

  const confirm = async (taskId: number, record: BackgroundCheckRecord) => {
    const release = taskActions.hold(record);
    await onConfirmTask(taskId);
    release();
  };
  const runAction = (action: RecordAction, record: BackgroundCheckRecord) => {
    const { company_name: name, report_key: reportKey, task_id: taskId } = record;
    const chatId = recordChatId(record);
    const prospectId = companyRecordProspectId(record);
    switch (action) {
      case 'report':
        return reportKey && onOpenReport(reportKey, name, chatId);
      case 'chat':
        return chatId && onOpenChat(chatId, name, reportKey ?? null);
      case 'prospect':
        return prospectId && onOpenProspect(prospectId, name);
      case 'confirm':
        return taskId && confirm(taskId, record);
      case 'delete':
        return onDeleteRecord(record);
      default:
        return taskActions.run(action, record);
    }
  };
  return (
    <div className={styles.records}>
      <RowList label="背调记录">
        {records.map((record) => (
          <CompanyRecordRow
            key={record.record_id}
            record={record}
            isBusy={taskActions.isBusy(record)}
            isMenuDisabled={taskActions.isAnyBusy}
            onAction={runAction}
          />
        ))}
      </RowList>
    </div>
  );
}
