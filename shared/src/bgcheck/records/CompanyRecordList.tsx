import { RowList } from '@/design/screen';
import type { BackgroundCheckRecord } from '../types';
import { companyRecordProspectId, recordChatId, type RecordAction } from './actions';
import { CompanyRecordRow } from './CompanyRecordRow';
import styles from './records.module.css';
import { useTaskCalls } from './use-task-calls';

interface CompanyRecordListProps {
  records: readonly BackgroundCheckRecord[];
  onOpenReport: (reportKey: string, companyName: string, chatId: number | null) => unknown;
  onOpenProspect: (prospectId: number, companyName: string) => unknown;
  onOpenChat: (chatId: number, companyName: string) => unknown;
  /** The companies on a card have been read and wait for the user's word. */
  onConfirmTask: (taskId: number) => unknown;
  onDeleteRecord: (record: BackgroundCheckRecord) => unknown;
  /** One of several companies that were submitted together is to be checked again. */
  onCheckAlone: (record: BackgroundCheckRecord, email?: string | null) => unknown;
  /** Something was cancelled or is tried again. The row is free again once this is done. */
  onChanged: () => unknown;
}

/** Companies that were, are or will be checked, each with what can be done about it now. */
export function CompanyRecordList(props: CompanyRecordListProps) {
  const { records, onOpenReport, onOpenProspect, onOpenChat, onConfirmTask, onDeleteRecord } = props;
  const calls = useTaskCalls(props.onChanged, props.onCheckAlone);

  const act = (action: RecordAction, record: BackgroundCheckRecord) => {
    const { company_name: name, report_key: report, task_id: task } = record;
    const chat = recordChatId(record);
    const prospect = companyRecordProspectId(record);
    switch (action) {
      case 'report':
        return report ? onOpenReport(report, name, chat) : chat && onOpenChat(chat, name);
      case 'chat':
        return chat && onOpenChat(chat, name);
      case 'prospect':
        return prospect && onOpenProspect(prospect, name);
      case 'confirm':
        return task && onConfirmTask(task);
      case 'delete':
        return onDeleteRecord(record);
      default:
        return calls.run(action, record);
    }
  };
  return (
    <div className={styles.records}>
      <RowList label="背调记录">
        {records.map((record) => (
          <CompanyRecordRow
            key={record.record_id}
            record={record}
            isBusy={calls.isBusy(record)}
            isMenuDisabled={calls.isAnyBusy}
            onAction={act}
          />
        ))}
      </RowList>
    </div>
  );
}
