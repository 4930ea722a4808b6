import { Plus, Trash2 } from 'lucide-react';
import { useRef, useState } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { EmptyNotice } from '@/design/controls/loading';
import { ConfirmDialog, GeneralModal } from '@/design/controls/modal';
import { useReturnFocus } from '@/design/overlay';
import { ContentCard, Page } from '@/design/screen';
import { useLatest } from '@/platform/use-latest';
import { AddMailboxDialog } from './AddMailboxDialog';
import { Avatar } from './Avatar';
import styles from './management.module.css';
import type { MailNavigator } from './navigator';
import { checkNewAccount, EMPTY_FORM, toNewAccount } from './new-account';
import type { EmailAccount } from './types';
import { useEmailContext, useMailFlow } from './use-mails';

const MOST = 5;

interface Alert {
  title: string;
  text: string;
}

/** The user's mailboxes: which there are, a new one, one less. */
export function EmailManagement({ navigator }: { navigator?: MailNavigator }) {
  const { addAccount, removeAccount } = useMailFlow();
  const page = useRef<HTMLElement>(null);
  useReturnFocus(page, true);
  const accounts = useEmailContext((state) => state.emailAccounts);
  const providers = useEmailContext((state) => state.emailProviders);
  const [alert, setAlert] = useState<Alert | null>(null);
  const [leaving, setLeaving] = useState<EmailAccount | null>(null);
  const [isAdding, setAdding] = useState(false);
  const [form, setForm] = useState(EMPTY_FORM);
  const latest = useLatest(form);
  const [busy, setBusy] = useState<'add' | 'remove' | null>(null);

  const add = async () => {
    const wrong = checkNewAccount(form);
    const provider = providers.find(({ id }) => String(id) === form.provider);
    if (wrong || !provider) return setAlert({ title: '错误', text: wrong ?? '请填写所有必填项' });
    setBusy('add');
    const failure = await addAccount(toNewAccount(form, provider.id));
    setBusy(null);
    if (failure !== null) return setAlert({ title: '错误', text: `添加失败: ${failure}` });
    // The next one may have been begun meanwhile.
    if (latest.current === form) {
      setAdding(false);
      setForm(EMPTY_FORM);
    }
    setAlert({ title: '成功', text: '邮箱已添加' });
  };
  const remove = async (account: EmailAccount) => {
    setLeaving(null);
    setBusy('remove');
    const failure = await removeAccount(account);
    setBusy(null);
    setAlert(
      failure === null
        ? { title: '成功', text: '邮箱已删除' }
        : { title: '错误', text: `删除失败: Error: ${failure}` },
    );
  };
  const begin = () =>
    accounts.length >= MOST
      ? setAlert({ title: '无法添加', text: `最多只能绑定 ${MOST} 个邮箱账号` })
      : setAdding(true);

  return (
    <Page ref={page} title="邮件管理" onBack={navigator?.back}>
      <ContentCard
        title={`已添加的邮箱 (${accounts.length}/${MOST})`}
        actions={
          <Button tone="primary" size="small" Icon={Plus} onClick={begin}>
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
                  onClick={() => setLeaving(account)}
                />
              </li>
            ))}
          </ul>
        ) : (
          <EmptyNotice text="还没有绑定邮箱。绑定后，客户来信可以直接在这里查看。" />
        )}
      </ContentCard>
      <AddMailboxDialog
        open={isAdding}
        form={form}
        isBusy={busy === 'add'}
        onChange={(change) => setForm((now) => ({ ...now, ...change }))}
        onClose={() => setAdding(false)}
        onSubmit={add}
      />
      <ConfirmDialog
        visible={leaving !== null}
        title="删除邮箱"
        description={`确定要删除邮箱 "${leaving?.email}" 吗？此操作不可恢复。`}
        confirmText="删除"
        isDanger
        onClose={() => setLeaving(null)}
        onConfirm={() => leaving && void remove(leaving)}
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
