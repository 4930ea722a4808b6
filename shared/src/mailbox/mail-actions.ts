import type { StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { createEmailAccount, deleteEmailAccount, markEmailAsRead, type NewEmailAccount } from './api';
import { createFolderLoader } from './folder-loader';
import { readStoredAccountId, type EmailState } from './mail-store';
import type { EmailAccount, EmailMessage } from './types';

/** The error text of the mail server, which is Chinese, or a general text for network errors. */
const errorTextOf = (response: FailedResult): string =>
  /[\u4e00-\u9fff]/.test(response.error) ? response.error : toUserMessage(response).message;

/** The actions of the mail screens: open mailboxes, folders and mails, and manage mailboxes. */
export function createMailActions(store: StoreApi<EmailState>) {
  const folderLoader = createFolderLoader(store);
  const { progress, listScroll, listKey, openFolder, loadNextPage } = folderLoader;
  const mails = store.getState;

  async function openAccount(account: EmailAccount | null): Promise<void> {
    const isLatest = folderLoader.cancelLoads();
    // Clears the folders, which belong to the previous mailbox.
    store.setState({ selectedEmailId: null, emailFolders: [], selectedEmailFolder: null });
    progress.setState({ busy: account && 'folders', failed: null, ended: false });
    void mails().setSelectedEmailAccount(account);
    const response = await mails().refreshEmailFolders(account);
    if (!isLatest() || !response) return;
    if (response.error !== undefined) {
      console.error('Failed to load email list:', response.error);
      const { message: reason } = toUserMessage(response, { fallback: '文件夹加载失败' });
      return progress.setState({ busy: null, failed: 'folders', reason });
    }
    const { selectedEmailFolder: chosen } = mails();
    if (chosen) return openFolder(chosen);
    progress.setState({ busy: null });
  }

  /** Loads new mails. Automatic refreshes show no progress, only failures. */
  async function refresh({ isManual = true } = {}): Promise<void> {
    if (!isManual && !progress.getState().busy) {
      // Mailboxes may have been added or removed on another device.
      const {
        emailAccounts: previousAccounts,
        selectedEmailAccount: previousAccount,
        refreshEmailAccounts,
      } = mails();
      await refreshEmailAccounts();
      const { emailAccounts: currentAccounts, selectedEmailAccount } = mails();
      const isFirst = !previousAccounts.length && currentAccounts.length > 0 && !listKey();
      if (
        isFirst ||
        (previousAccount &&
          previousAccount === selectedEmailAccount &&
          !currentAccounts.some(({ id }) => id === previousAccount.id))
      )
        return loadMailbox();
    }
    return folderLoader.refresh(isManual);
  }

  /** Loads the data of the page when it opens; refreshes mails that are already loaded. */
  async function loadMailbox(): Promise<void> {
    if (!mails().emailAccounts.length) progress.setState({ busy: 'accounts', failed: null });
    void mails().refreshEmailProviders();
    const [response, storedId] = await Promise.all([mails().refreshEmailAccounts(), readStoredAccountId()]);
    const { emailAccounts: accounts, selectedEmailAccount: chosen, selectedEmailFolder: folder } = mails();
    if (response.error !== undefined) {
      // With known mailboxes, the list keeps its mails or its own failure.
      if (!accounts.length) progress.setState({ busy: null, failed: 'accounts' });
      return;
    }
    if (chosen && folder && accounts.some(({ id }) => id === chosen.id)) return refresh();
    const account = accounts.find(({ id }) => String(id) === String(chosen?.id ?? storedId)) ?? accounts[0];
    return openAccount(account ?? null);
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

  /** Adds a mailbox and opens it if none is open. Returns the error text, or null. */
  async function addAccount(account: NewEmailAccount): Promise<string | null> {
    const response = await createEmailAccount(account);
    if (response.error !== undefined) return errorTextOf(response);
    store.setState(({ emailAccounts }) => ({
      emailAccounts: [...emailAccounts.filter(({ id }) => id !== response.data.id), response.data],
    }));
    void mails().refreshEmailAccounts();
    if (!mails().selectedEmailAccount) void openAccount(response.data);
    return null;
  }

  /** Removes a mailbox and its loaded mails. Returns the error text, or null. */
  async function removeAccount({ id }: EmailAccount): Promise<string | null> {
    const response = await deleteEmailAccount(id);
    if (response.error !== undefined) return errorTextOf(response);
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
    listScroll,
    loadMailbox,
    openAccount,
    openFolder,
    refresh,
    loadNextPage,
    openMail,
    addAccount,
    removeAccount,
  };
}
export type MailActions = ReturnType<typeof createMailActions>;
