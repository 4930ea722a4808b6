import { Plus } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { readWithRetries } from '@/core/http/lost-response';
import { loadedData, useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { ContentCard } from '@/design/screen';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { useOnReturn } from '@/platform/use-on-return';
import {
  disconnectOutreachEmailAccount,
  listOutreachEmailAccounts,
  refreshOutreachEmailAccountStatus,
} from '../calls/accounts';
import type { OutreachEmailAccount } from '../model/mailbox';
import { fingerprintAccounts, triggerOutreachAccountsChanged } from './accounts-changed';
import styles from './accounts.module.css';
import { ConnectMailboxDialog } from './ConnectMailboxDialog';
import { toEmailAccountRow, type MailboxRow } from './mailbox-row';
import { useMailboxVerification } from './use-mailbox-verification';

const LOAD_FAILED = '加载 IMAP 账号失败';

/** Lists the mailboxes that assistants send from; connects, refreshes and disconnects them. */
export function ImapAccountsSection() {
  const reading = useReading(['outreach', 'own mailboxes'], () => listOutreachEmailAccounts());
  const { failure, retry, change } = reading;
  const data = loadedData(reading);
  const [isAdding, setAdding] = useState(false);
  const [busyId, setBusyId] = useState<number | null>(null);
  useAnnounceChanges(data);
  useMailboxVerification(data, retry);
  useOnReturn(retry);

  const runAction = async (id: number, action: (id: number) => Promise<void>) => {
    setBusyId(id);
    await action(id);
    setBusyId(null);
  };
  /** Adds a new mailbox to the list. Reads it with retries, since the response to connecting does not contain the mailbox. */
  const showConnected = async () => {
    const current = await readWithRetries(() => listOutreachEmailAccounts());
    // `change` needs loaded data.
    if (current.error === undefined && data) change(() => current.data);
    else await retry();
  };
  const refresh = async (id: number) => {
    const response = await refreshOutreachEmailAccountStatus(id);
    if (response.error !== undefined) return showGlobalErrorNotice(response, { fallback: '刷新状态失败' });
    showGlobalToast('已刷新 IMAP 账号状态', 'success');
    await retry();
  };
  const disconnect = async (id: number) => {
    const response = await disconnectOutreachEmailAccount(id);
    if (response.error !== undefined) return showGlobalErrorNotice(response, { fallback: '断开失败' });
    showGlobalToast('已断开 IMAP 账号', 'success');
    // Remove it at once, in case the reload fails.
    change((accounts) => accounts.filter((account) => account.id !== id));
    await retry();
  };

  return (
    <ContentCard
      title="托管邮箱"
      isGrey
      actions={
        <Button
          tone="quiet"
          size="small"
          data-flush-right
          Icon={Plus}
          className={styles.connectNew}
          onClick={() => setAdding(true)}
        >
          添加邮箱
        </Button>
      }
    >
      {failure ? <LoadFailure text={LOAD_FAILED} onRetry={retry} /> : null}
      {data || failure ? null : (
        <div className={styles.note} data-loading>
          <Spinner size={20} />
        </div>
      )}
      {data?.length === 0 ? <p className={styles.note}>尚未添加托管邮箱</p> : null}
      <ul className={styles.mailboxes} aria-label="托管邮箱">
        {data?.map((account) => {
          const { key, ...row } = toEmailAccountRow(account);
          return (
            <Mailbox
              key={key}
              {...row}
              state={account.status?.toUpperCase()}
              isBusy={busyId === account.id}
              onRefresh={() => void runAction(account.id, refresh)}
              onDisconnect={() => void runAction(account.id, disconnect)}
            />
          );
        })}
      </ul>
      {isAdding ? (
        <ConnectMailboxDialog onClose={() => setAdding(false)} onConnected={showConnected} />
      ) : null}
    </ContentCard>
  );
}

/** Tells open forms and the workbench when a mailbox was added, removed or has changed its status. */
function useAnnounceChanges(accounts: readonly OutreachEmailAccount[] | undefined): void {
  const announced = useRef('');
  useEffect(() => {
    if (!accounts) return;
    const fingerprint = fingerprintAccounts(accounts);
    if (fingerprint === announced.current) return;
    announced.current = fingerprint;
    triggerOutreachAccountsChanged();
  }, [accounts]);
}

interface MailboxProps extends Omit<MailboxRow, 'key'> {
  /** Selects the colour of the status. */
  state: string | undefined;
  isBusy: boolean;
  onRefresh: () => void;
  onDisconnect: () => void;
}
function Mailbox({ title, status, meta, state, isBusy, onRefresh, onDisconnect }: MailboxProps) {
  return (
    <li className={styles.mailbox}>
      <div className={styles.details}>
        <span className={styles.title}>{title}</span>
        {meta ? (
          <span className={styles.meta} title={meta}>
            {/* Keeps each protocol and its server on one line. */}
            {meta.replaceAll(/(IMAP|SMTP) /g, '$1\u00a0')}
          </span>
        ) : null}
      </div>
      <span className={styles.status} data-state={state}>
        {status}
      </span>
      <span className={styles.actions}>
        <Button tone="quiet" size="small" aria-label={`刷新 ${title}`} disabled={isBusy} onClick={onRefresh}>
          刷新
        </Button>
        <Button
          tone="quiet"
          size="small"
          aria-label={`断开 ${title}`}
          disabled={isBusy}
          // Ignores the second click of a double click: it would hit the next mailbox, which has moved up.
          onClick={({ detail }) => (detail > 1 ? undefined : onDisconnect())}
        >
          断开
        </Button>
      </span>
    </li>
  );
}
