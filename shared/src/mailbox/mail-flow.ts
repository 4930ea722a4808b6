import type { StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { createEmailAccount, deleteEmailAccount, markEmailAsRead, type NewEmailAccount } from './api';
import { createFolderReading } from './folder-reading';
import { readChosenAccount, type EmailState } from './mail-store';
import type { EmailAccount, EmailMessage } from './types';

/** The mail server's own words, unless they are those of the network. */
const reasonOf = (answer: FailedResult): string =>
  /[\u4e00-\u9fff]/.test(answer.error) ? answer.error : toUserMessage(answer).message;

/** What the mail screens do, one after the other: mailboxes, the folders of one, the mails of a folder. */
export function createMailFlow(store: StoreApi<EmailState>) {
  const reading = createFolderReading(store);
  const { progress, listPlace, listKey, openFolder, readNextPage } = reading;
  const mails = store.getState;

  async function openAccount(account: EmailAccount | null): Promise<void> {
    const isLatest = reading.startAnew();
    // The folders of the former mailbox would lead into this one.
    store.setState({ selectedEmailId: null, emailFolders: [], selectedEmailFolder: null });
    progress.setState({ busy: account && 'folders', failed: null, ended: false });
    void mails().setSelectedEmailAccount(account);
    const answer = await mails().refreshEmailFolders(account);
    if (!isLatest() || !answer) return;
    if (answer.error !== undefined) {
      console.error('Failed to load email list:', answer.error);
      const { message: reason } = toUserMessage(answer, { fallback: '文件夹加载失败' });
      return progress.setState({ busy: null, failed: 'folders', reason });
    }
    const { selectedEmailFolder: chosen } = mails();
    if (chosen) return openFolder(chosen);
    progress.setState({ busy: null });
  }

  /** New mails. Whoever did not ask for them sees nothing of it, unless it fails. */
  async function refresh({ isAsked = true } = {}): Promise<void> {
    if (!isAsked && !progress.getState().busy) {
      // Mailboxes may have been bound and given up on another device.
      const { emailAccounts: before, selectedEmailAccount: chosen, refreshEmailAccounts } = mails();
      await refreshEmailAccounts();
      const { emailAccounts: now, selectedEmailAccount } = mails();
      const isFirst = !before.length && now.length > 0 && !listKey();
      if (isFirst || (chosen && chosen === selectedEmailAccount && !now.some(({ id }) => id === chosen.id)))
        return begin();
    }
    return reading.refresh(isAsked);
  }

  /** What the page needs when it opens; mails read before are brought up to date where they stand. */
  async function begin(): Promise<void> {
    if (!mails().emailAccounts.length) progress.setState({ busy: 'accounts', failed: null });
    void mails().refreshEmailProviders();
    const [answer, remembered] = await Promise.all([mails().refreshEmailAccounts(), readChosenAccount()]);
    const { emailAccounts: accounts, selectedEmailAccount: chosen, selectedEmailFolder: folder } = mails();
    if (answer.error !== undefined)
      return progress.setState({ busy: null, failed: accounts.length ? null : 'accounts' });
    if (chosen && folder && accounts.some(({ id }) => id === chosen.id)) return refresh();
    const usual = accounts.find(({ id }) => String(id) === String(chosen?.id ?? remembered)) ?? accounts[0];
    return openAccount(usual ?? null);
  }

  async function openMail({ id, uid, is_seen }: EmailMessage): Promise<void> {
    mails().setSelectedEmailId(id);
    const key = listKey();
    if (!key || is_seen === true || (await markEmailAsRead(id)).error !== undefined) return;
    store.setState(({ emailList }) => ({
      emailList: {
        ...emailList,
        [key]: (emailList[key] ?? []).map((mail) => (mail.uid === uid ? { ...mail, is_seen: true } : mail)),
      },
    }));
  }

  /** Binds a mailbox; gives the reason where that failed. The first one is opened. */
  async function addAccount(account: NewEmailAccount): Promise<string | null> {
    const answer = await createEmailAccount(account);
    if (answer.error !== undefined) return reasonOf(answer);
    store.setState(({ emailAccounts }) => ({
      emailAccounts: [...emailAccounts.filter(({ id }) => id !== answer.data.id), answer.data],
    }));
    void mails().refreshEmailAccounts();
    if (!mails().selectedEmailAccount) void openAccount(answer.data);
    return null;
  }

  /** Lets a mailbox go with all that was read of it; gives the reason where that failed. */
  async function removeAccount({ id }: EmailAccount): Promise<string | null> {
    const answer = await deleteEmailAccount(id);
    if (answer.error !== undefined) return reasonOf(answer);
    store.setState(({ emailAccounts, emailList }) => ({
      emailAccounts: emailAccounts.filter((account) => account.id !== id),
      emailList: Object.fromEntries(Object.entries(emailList).filter(([key]) => !key.startsWith(`${id}-`))),
    }));
    void mails().refreshEmailAccounts();
    if (mails().selectedEmailAccount?.id === id) void openAccount(null);
    return null;
  }

  return {
    progress,
    listPlace,
    begin,
    openAccount,
    openFolder,
    refresh,
    readNextPage,
    openMail,
    addAccount,
    removeAccount,
  };
}
export type MailFlow = ReturnType<typeof createMailFlow>;
