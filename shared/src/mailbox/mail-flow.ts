import { createStore, type StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { latestRun } from '@/platform/latest-run';
import { createEmailAccount, deleteEmailAccount, markEmailAsRead, type NewEmailAccount } from './api';
import { EMAIL_LIMIT, readChosenAccount, type EmailState } from './mail-store';
import type { EmailAccount, EmailFolder, EmailMessage } from './types';

/** Mailboxes, the folders of one, the first page of a folder, its new mails, older ones. */
export type Load = 'accounts' | 'folders' | 'first' | 'refresh' | 'next';

/** What the list is waiting for, and what it could not get. */
export interface ListProgress {
  busy: Load | null;
  failed: Load | null;
  /** Why a mailbox cannot be opened, where its server has said so. */
  reason?: string;
  /** There is nothing older in the folder. */
  ended: boolean;
}

const MOST_NEW = 20 * EMAIL_LIMIT;

/** The mail server's own words, unless they are those of the network. */
const reasonOf = (answer: FailedResult): string =>
  /[\u4e00-\u9fff]/.test(answer.error) ? answer.error : toUserMessage(answer).message;

/** What the mail screens do, one after the other: mailboxes, the folders of one, the mails of a folder. */
export function createMailFlow(store: StoreApi<EmailState>) {
  const progress = createStore<ListProgress>(() => ({ busy: null, failed: null, ended: false }));
  const run = latestRun();
  const mails = store.getState;
  /** How far the list is scrolled, for whoever comes back from another page. */
  const listPlace = { top: 0 };
  /** New mails on their way. Nothing else is read of the folder until they have joined the old ones. */
  let arriving: Promise<void> | null = null;
  const listKey = () => {
    const { selectedEmailAccount: account, selectedEmailFolder: folder, getEmailListKey } = mails();
    return account && folder ? getEmailListKey(account, folder) : null;
  };

  /** A page has come, or has not. */
  const end = (load: Load, key: string | null, more: Partial<ListProgress> = {}) =>
    progress.setState({ busy: null, failed: key && mails().failedLists[key] ? load : null, ...more });

  /** A page that joins those of the open folder, if it fits there; null when it could not be read. */
  async function readPage(
    key: string,
    offset: number,
    fits: (page: readonly EmailMessage[]) => boolean,
  ): Promise<EmailMessage[] | null> {
    const page = await mails().fetchEmailList(offset, { refresh: true, fits });
    return page && !mails().failedLists[key] ? page : null;
  }

  async function openFolder(folder: EmailFolder): Promise<void> {
    const isLatest = run();
    arriving = null;
    listPlace.top = 0;
    store.setState({ selectedEmailFolder: folder, selectedEmailId: null });
    progress.setState({ busy: 'first', failed: null, ended: false });
    await mails().fetchEmailList(0, { fits: isLatest });
    if (isLatest()) end('first', listKey());
  }

  async function openAccount(account: EmailAccount | null): Promise<void> {
    const isLatest = run();
    arriving = null;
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

  /**
   * More may have come than a page holds, and what lies between it and the old mails would never be read. Whoever is at
   * the top begins anew; whoever has gone on to older mails keeps the place, up to a day's post.
   */
  async function readNew(key: string, isLatest: () => boolean): Promise<void> {
    const known = new Set((mails().emailList[key] ?? []).map(({ uid }) => String(uid)));
    const isKnown = ({ uid }: EmailMessage) => known.has(String(uid));
    for (let next = EMAIL_LIMIT; ; next += EMAIL_LIMIT) {
      const page = await readPage(key, next - EMAIL_LIMIT, isLatest);
      if (!isLatest()) return;
      if (!page) {
        // Without what lies between, the new ones would hide it.
        store.setState(({ emailList }) => ({
          emailList: { ...emailList, [key]: (emailList[key] ?? []).filter(isKnown) },
        }));
        return;
      }
      if (page.length < EMAIL_LIMIT || page.some(isKnown)) return;
      if (!listPlace.top || next > MOST_NEW) {
        progress.setState({ ended: false });
        await mails().fetchEmailList(0, { fits: isLatest });
        return;
      }
    }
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
    const key = listKey();
    const { busy } = progress.getState();
    if (!key || busy === 'refresh' || (busy && !isAsked)) return;
    if (isAsked) progress.setState({ busy: 'refresh', failed: null, ended: false });
    if (arriving) return arriving;
    const isLatest = run();
    if (!isAsked) progress.setState({ failed: null });
    arriving = readNew(key, isLatest).then(() => {
      if (!isLatest()) return;
      arriving = null;
      end('refresh', key);
    });
    return arriving;
  }

  /**
   * Older mails. The page begins with the last one held: where it holds no known mail, some were deleted elsewhere and
   * others moved up; where it holds nothing else, new ones have come above.
   */
  async function readNextPage(): Promise<void> {
    await arriving;
    const key = listKey();
    const held = (key && mails().emailList[key]) || [];
    const { busy, ended } = progress.getState();
    if (!key || !held.length || busy || ended) return;
    const isLatest = run();
    progress.setState({ busy: 'next', failed: null });
    const uids = new Set(held.map(({ uid }) => String(uid)));
    const isHeld = ({ uid }: EmailMessage) => uids.has(String(uid));
    let [offset, step, hasEnded] = [held.length - 1, 0, false];
    do {
      const page = await readPage(key, offset, (news) => isLatest() && news.some(isHeld));
      if (!isLatest()) return;
      if (!page) return end('next', key);
      hasEnded = page.length < EMAIL_LIMIT;
      const known = page.filter(isHeld).length;
      if (!known && !offset) {
        // More than a page has come above.
        await readNew(key, isLatest);
        if (isLatest()) end('next', key, { ended: hasEnded });
        return;
      }
      step = !known ? 1 - EMAIL_LIMIT : known === EMAIL_LIMIT ? EMAIL_LIMIT - 1 : 0;
      offset = Math.max(0, offset + step);
    } while (step);
    end('next', key, { ended: hasEnded });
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
