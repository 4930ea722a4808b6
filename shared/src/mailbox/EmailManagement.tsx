import { Plus, Trash2 } from 'lucide-react';
import { useRef, useState } from 'react';
import { useStore } from 'zustand';
import { Button, IconButton } from '@/design/controls/button';
import { EmptyNotice, LoadFailure } from '@/design/controls/loading';
import { ConfirmDialog, GeneralModal } from '@/design/controls/modal';
import { useReturnFocus } from '@/design/overlay';
import { ContentCard, Page } from '@/design/screen';
import { showGlobalToast } from '@/design/theme';
import { useLatest } from '@/platform/use-latest';
import { AddMailboxDialog } from './AddMailboxDialog';
import { Avatar } from './Avatar';
import styles from './management.module.css';
import type { MailNavigator } from './navigator';
import { checkNewAccount, EMPTY_FORM, toNewAccount } from './new-account';
import type { EmailAccount } from './types';
import { useEmailContext, useMailActions } from './use-mails';

const MAX_ACCOUNTS = 5;

interface Alert {
  title: string;
  text: string;
}

/** Lists, adds and removes the user's mailboxes. */
export function EmailManagement({ navigator }: { navigator?: MailNavigator }) {
  const { addAccount, removeAccount, loadMailbox, progress } = useMailActions();
  const hasFailed = useStore(progress, ({ failed }) => failed === 'accounts');
  const page = useRef<HTMLElement>(null);
  useReturnFocus(page, true);
  const accounts = useEmailContext((state) => state.emailAccounts);
  const providers = useEmailContext((state) => state.emailProviders);
  const [alert, setAlert] = useState<Alert | null>(null);
  const [accountToRemove, setAccountToRemove] = useState<EmailAccount | null>(null);
  const [isAdding, setAdding] = useState(false);
  const [form, setForm] = useState(EMPTY_FORM);
  const latest = useLatest(form);
  const [busy, setBusy] = useState<'add' | 'remove' | null>(null);

  const add = async () => {
    const errorText = checkNewAccount(form);
    const provider = providers.find(({ id }) => String(id) === form.provider);
    if (errorText || !provider) return setAlert({ title: '错误', text: errorText ?? '请填写所有必填项' });
    setBusy('add');
    const failure = await addAccount(toNewAccount(form, provider.id));
    setBusy(null);
    if (failure !== null) return setAlert({ title: '错误', text: `添加失败: ${failure}` });
    // The user is already entering the next mailbox. A dialog would take the focus from the field.
    if (latest.current !== form) return showGlobalToast('邮箱已添加', 'success');
    setAdding(false);
    setForm(EMPTY_FORM);
    setAlert({ title: '成功', text: '邮箱已添加' });
  };
  const remove = async (account: EmailAccount) => {
    setAccountToRemove(null);
    setBusy('remove');
    const failure = await removeAccount(account);
    setBusy(null);
    setAlert(
      failure === null
        ? { title: '成功', text: '邮箱已删除' }
        : { title: '错误', text: `删除失败: Error: ${failure}` },
    );
  };
  const openForm = () =>
    accounts.length >= MAX_ACCOUNTS
      ? setAlert({ title: '无法添加', text: `最多只能绑定 ${MAX_ACCOUNTS} 个邮箱账号` })
      : setAdding(true);

  return (
    <Page ref={page} title="邮件管理" onBack={navigator?.back}>
      <ContentCard
        title={`已添加的邮箱 (${accounts.length}/${MAX_ACCOUNTS})`}
        actions={
          <Button tone="primary" size="small" Icon={Plus} onClick={openForm}>
            添加邮箱
          </Button>
        }
      >
        {accounts.length ? (
          <ul className={styles.list} aria-label="已添加的邮箱">
            {accounts.map((account) => (
              <li key={account.id}>
                <Avatar name={account.email} size={36} />
                <span>{account.email}</span>
                <IconButton
                  Icon={Trash2}
                  label={`删除邮箱 ${account.email}`}
                  title="删除邮箱"
                  className={styles.remove}
                  disabled={busy === 'remove'}
                  onClick={() => setAccountToRemove(account)}
                />
              </li>
            ))}
          </ul>
        ) : hasFailed ? (
          <LoadFailure fills text="邮箱加载失败" onRetry={loadMailbox} />
        ) : (
          <EmptyNotice text="还没有绑定邮箱。绑定后，客户来信可以直接在这里查看。" />
        )}
      </ContentCard>
      <AddMailboxDialog
        open={isAdding}
        form={form}
        isBusy={busy === 'add'}
        onChange={(change) => setForm((current) => ({ ...current, ...change }))}
        onClose={() => setAdding(false)}
        onSubmit={add}
      />
      <ConfirmDialog
        visible={accountToRemove !== null}
        title="删除邮箱"
        description={`确定要删除邮箱 "${accountToRemove?.email}" 吗？此操作不可恢复。`}
        confirmText="删除"
        isDanger
        onClose={() => setAccountToRemove(null)}
        onConfirm={() => accountToRemove && void remove(accountToRemove)}
      />
      <GeneralModal
        visible={alert !== null}
        type="confirm"
        title={alert?.title}
        description={alert?.text}
        singleButton
        confirmText="知道了"
        onClose={() => setAlert(null)}
        onConfirm={() => setAlert(null)}
      />
    </Page>
  );
}
