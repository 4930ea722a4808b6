import { ChevronDown, List, Mail, Plus, RefreshCw } from 'lucide-react';
import { useCallback, useState } from 'react';
import { useStore } from 'zustand';
import { useIsGuest } from '@/core/auth';
import { GuestNotice } from '@/design/screen';
import { Button, IconButton } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { EmptyNotice, LoadFailure, LoadingComponent, Spinner } from '@/design/controls/loading';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { Avatar } from './Avatar';
import { DropdownOption, Dropdown } from './Dropdown';
import { EmailRows } from './EmailRows';
import { decodeImapUtf7 } from './folder-names';
import styles from './list.module.css';
import frame from './mailbox.module.css';
import type { MailNavigator } from './navigator';
import type { EmailMessage } from './types';
import { useEmailContext, useMailActions } from './use-mails';

/** The height of six mailboxes; more of them scroll. */
const ACCOUNT_MENU_HEIGHT = 358;

/** The mails of the selected folder, with the choice of mailbox and folder. */
export function EmailList({ navigator }: { navigator?: MailNavigator }) {
  const mailActions = useMailActions();
  const mails = useEmailContext();
  const isGuest = useIsGuest();
  const { selectedEmailAccount: account, selectedEmailFolder: folder, emailAccounts, emailFolders } = mails;
  const { busy, failed, reason, ended } = useStore(mailActions.progress);
  const [open, setOpen] = useState<'accounts' | 'folders' | 'more' | null>(null);
  const close = () => setOpen(null);
  const key = account && folder && mails.getEmailListKey(account, folder);
  const rows = (key && mails.emailList[key]) || [];

  const openMail = useCallback(
    (mail: EmailMessage) => {
      navigator?.open('EmailDetail');
      return mailActions.openMail(mail);
    },
    [mailActions, navigator],
  );
  const retry = () => {
    if (failed === 'accounts') return mailActions.loadMailbox();
    if (failed === 'refresh') return mailActions.refresh();
    return failed === 'folders' ? mailActions.openAccount(account) : folder && mailActions.openFolder(folder);
  };

  const content = () => {
    if (isGuest) return <GuestNotice text="登录后查看你的邮件" />;
    if (failed && !rows.length) {
      const text = failed === 'folders' ? reason! : failed === 'accounts' ? '邮箱加载失败' : '邮件加载失败';
      return <LoadFailure fills text={text} onRetry={retry} />;
    }
    if (rows.length)
      return (
        <EmailRows
          key={key}
          mails={rows}
          openId={mails.selectedEmailId}
          hasFailed={failed === 'next'}
          busy={busy}
          ended={ended}
          onOpen={openMail}
        />
      );
    if (busy) return <LoadingComponent isModal={false} displayText="邮件加载中..." />;
    if (folder) return <EmptyNotice text="这个文件夹里没有邮件" />;
    if (account) return <EmptyNotice text="这个邮箱没有可以查看的文件夹" />;
    return emailAccounts.length ? (
      <EmptyNotice text="选择一个邮箱，查看其中的邮件">
        <Button onClick={() => setOpen('accounts')}>选择邮箱</Button>
      </EmptyNotice>
    ) : (
      <EmptyNotice text="绑定自己的邮箱，在这里查看客户来信">
        <Button tone="primary" onClick={() => navigator?.open('EmailManagement')}>
          绑定邮箱
        </Button>
      </EmptyNotice>
    );
  };

  return (
    <section className={frame.pane} aria-label="邮件列表">
      <header className={styles.head}>
        <button
          type="button"
          className={styles.title}
          aria-expanded={open === 'accounts'}
          onClick={() => setOpen(open === 'accounts' ? null : 'accounts')}
        >
          <span>
            {busy === 'first' ? (
              <Spinner size={18} />
            ) : (
              <>
                邮件
                <ChevronDown size={16} aria-hidden />
              </>
            )}
          </span>
          {account ? <small>{account.email}</small> : null}
        </button>
        <div className={styles.more}>
          <ActionMenu
            name="更多"
            open={open === 'more'}
            onOpenChange={(isOpen) => setOpen(isOpen ? 'more' : null)}
            placement="bottom-end"
            width={140}
            actions={[{ label: '管理邮箱', Icon: Mail, run: () => navigator?.open('EmailManagement') }]}
          >
            {(trigger) => (
              <GeneralPressable {...trigger} accessibilityLabel="更多" className={styles.plus}>
                <Plus size={18} aria-hidden />
              </GeneralPressable>
            )}
          </ActionMenu>
        </div>
      </header>
      <div className={styles.below}>
        {emailFolders.length ? (
          <div className={styles.folders}>
            <ControlGroup label="文件夹" className={styles.chips}>
              {emailFolders.map((each) => (
                <button
                  key={each.name}
                  type="button"
                  data-sw-ring="inset"
                  aria-pressed={each.name === folder?.name}
                  onClick={() => void mailActions.openFolder(each)}
                >
                  {decodeImapUtf7(each.name)}
                </button>
              ))}
            </ControlGroup>
            <IconButton
              Icon={RefreshCw}
              label="收取新邮件"
              disabled={busy === 'refresh'}
              onClick={() => void mailActions.refresh()}
            />
            <IconButton Icon={List} label="全部文件夹" onClick={() => setOpen('folders')} />
          </div>
        ) : null}
        {rows.length && busy === 'refresh' ? (
          <div className={styles.refreshing} role="status" aria-label="正在收取新邮件">
            <Spinner size={18} />
          </div>
        ) : null}
        {rows.length && failed && failed !== 'next' ? (
          <LoadFailure text="未能收取新邮件" onRetry={retry} className={styles.failure} />
        ) : null}
        {content()}
        <Dropdown open={open === 'accounts'} label="选择邮箱" maxHeight={ACCOUNT_MENU_HEIGHT} onClose={close}>
          {emailAccounts.map((each) => (
            <DropdownOption
              key={each.id}
              isChosen={each.id === account?.id}
              onChoose={() => {
                close();
                if (each.id !== account?.id) void mailActions.openAccount(each);
              }}
            >
              <Avatar name={each.email} size={36} />
              <b title={each.email}>{each.email}</b>
            </DropdownOption>
          ))}
          {emailAccounts.length ? null : (
            <p className={styles.none}>{failed === 'accounts' ? '邮箱加载失败' : '还没有绑定邮箱'}</p>
          )}
        </Dropdown>
        <Dropdown open={open === 'folders'} label="全部文件夹" maxHeight="70%" onClose={close}>
          {emailFolders.map((each) => (
            <DropdownOption
              key={each.name}
              isChosen={each.name === folder?.name}
              onChoose={() => {
                close();
                void mailActions.openFolder(each);
              }}
            >
              <b>{decodeImapUtf7(each.name)}</b>
            </DropdownOption>
          ))}
        </Dropdown>
      </div>
    </section>
  );
}
