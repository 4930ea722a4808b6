/*
 * Lays out ledger entries as a table with six columns. The column configuration turns each entry
 * into cells, taking its texts from `entry-texts` and leaving small components to handle missing
 * values, which appear as "--". The last column leads from an entry to its chat, which is looked
 * up only when the button is clicked.
 */
import { Button } from '@/design/controls/button';
import { DataTable, type TableColumn } from '@/design/screen';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { findChat } from '@/navigation/find-chat';
import { navigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { formatUtcToLocal } from '@/platform/time';
import { MemberLine } from '../MemberAvatar';
import type { OrgPointsDetail } from './api';
import {
  formatPointsChange,
  getPointsDetailColumnText,
  getPointsDetailItemCount,
  getPointsDetailMemberDisplayName,
} from './entry-texts';
import styles from './points.module.css';
import { keyOfEntry } from './use-ledger';

const ROW_HEIGHT = 63;

/**
 * Puts the date above the time of day. Without a time there is one "--" and no second line.
 */
const Time = ({ at }: { at: string | null | undefined }) => (
  <time className={styles.time}>
    {at ? formatUtcToLocal(at, 'yyyy-mm-dd') : '--'}
    {at ? <small>{formatUtcToLocal(at, 'hh:MM:ss')}</small> : null}
  </time>
);

/**
 * The full text is repeated in `title`, so it can be read on hover when the cell is too narrow. A
 * count of 0 is still shown; only `undefined` hides it.
 */
const Detail = ({ entry }: { entry: OrgPointsDetail }) => {
  const text = getPointsDetailColumnText(entry);
  const count = getPointsDetailItemCount(entry);
  return (
    <span className={styles.detail}>
      <span className={styles.text} title={text}>
        {text}
      </span>
      {count === undefined ? null : (
        <span>
          <b>{count}</b> 条
        </span>
      )}
    </span>
  );
};

/** Opens the chat in which the points were spent. */
function ChatLink({ chatId }: { chatId: number | string | null | undefined }) {
  // Stays above the early return, since React needs the same hooks in the same order on each
  // render.
  const navigationStore = navigationContext.useStoreApi();
  // Compares with null and undefined instead of testing for truth, so a chat with the number 0
  // would still get a button.
  if (chatId === null || chatId === undefined) return '--';
  const open = async () => {
    // The lookup can end in three ways: an error, no error but no chat, or a chat. In the last
    // case the id of the found chat is sent on, not the one from the entry.
    const response = await findChat(navigationStore, chatId);
    if (response.error !== undefined) showGlobalErrorNotice(response);
    else if (response.data) emitCrossPlatformEvent('chat:openConversation', { chatId: response.data.id });
    else showGlobalToast('未找到该会话', 'error');
  };
  return (
    <Button tone="quiet" size="small" className={styles.chat} onClick={() => void open()}>
      去原对话查看
    </Button>
  );
}

/**
 * Defined outside the component, so the table receives the same array on each render. The `grows`
 * values add up to 100 (13 + 25 + 16 + 28 + 8 + 10).
 */
const POINTS_DETAIL_TABLE_COLUMN_CONFIG: TableColumn<OrgPointsDetail>[] = [
  { title: '时间', width: 104, grows: 13, cell: ({ created_at }) => <Time at={created_at} /> },
  {
    title: '成员',
    width: 200,
    grows: 25,
    // The name falls back to the email, so a member without a nickname has the email on both
    // lines.
    cell: (entry) => (
      <MemberLine
        name={getPointsDetailMemberDisplayName(entry)}
        second={entry.member?.email?.trim() || '--'}
      />
    ),
  },
  {
    title: '操作类型',
    width: 128,
    grows: 16,
    cell: ({ operation_type }) => <span className={styles.text}>{operation_type?.title || '--'}</span>,
  },
  { title: '详情', width: 224, grows: 28, cell: (entry) => <Detail entry={entry} /> },
  {
    title: '积分变动',
    width: 84,
    grows: 8,
    isRight: true,
    // `|| undefined` leaves the attribute out for zero and negative changes; React would write
    // `false` as the text "false", which an attribute selector still matches.
    cell: ({ points_change }) => (
      <b className={styles.change} data-gain={points_change > 0 || undefined}>
        {formatPointsChange(points_change)}
      </b>
    ),
  },
  {
    title: '操作',
    width: 100,
    grows: 10,
    cell: ({ detail }) => <ChatLink chatId={detail?.chat_id} />,
  },
];

export const OrgPointsDetailTable = ({ rows }: { rows: OrgPointsDetail[] }) => (
  <div className={styles.table}>
    <DataTable
      label="积分明细"
      columns={POINTS_DETAIL_TABLE_COLUMN_CONFIG}
      rows={rows}
      keyOf={keyOfEntry}
      rowHeight={ROW_HEIGHT}
      gap={12}
    />
  </div>
);
