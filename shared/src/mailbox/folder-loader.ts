import { createStore, type StoreApi } from 'zustand';
import { latestRun } from '@/platform/latest-run';
import { EMAIL_LIMIT, type EmailState } from './mail-store';
import type { EmailFolder, EmailMessage } from './types';

/** The kinds of loading: mailboxes, folders of a mailbox, first page of a folder, new mails, older mails. */
type Load = 'accounts' | 'folders' | 'first' | 'refresh' | 'next';

/** The running and the failed load of the list. */
export interface ListProgress {
  busy: Load | null;
  failed: Load | null;
  /** Why the folders could not be loaded; present if `failed` is "folders". */
  reason?: string;
  /** Whether the oldest mail is loaded. */
  ended: boolean;
}

const MAX_NEW = 20 * EMAIL_LIMIT;

/** Loads the open folder: first page, new mails, older mails. Opening another folder cancels running loads. */
export function createFolderLoader(store: StoreApi<EmailState>) {
  const progress = createStore<ListProgress>(() => ({ busy: null, failed: null, ended: false }));
  const latestLoad = latestRun();
  const mails = store.getState;
  /** The scroll position of the list, restored when the user returns to the page. */
  const listScroll = { top: 0 };
  /** The running load of new mails. Nothing else is loaded until they are merged into the list. */
  let loadingNew: Promise<void> | null = null;
  const listKey = () => {
    const { selectedEmailAccount: account, selectedEmailFolder: folder, getEmailListKey } = mails();
    return account && folder ? getEmailListKey(account, folder) : null;
  };

  /** Ends a load, successful or not. */
  const endLoad = (load: Load, key: string | null, more: Partial<ListProgress> = {}) =>
    progress.setState({ busy: null, failed: key && mails().failedLists[key] ? load : null, ...more });

  /** Loads a page and merges it into the open folder if `shouldMerge` accepts it; null on failure. */
  async function loadPage(
    key: string,
    offset: number,
    shouldMerge: (page: readonly EmailMessage[]) => boolean,
  ): Promise<EmailMessage[] | null> {
    const page = await mails().fetchEmailList(offset, { refresh: true, shouldMerge });
    return page && !mails().failedLists[key] ? page : null;
  }

  /** Cancels running loads. Returns a function that checks whether this is still the latest load. */
  function cancelLoads(): () => boolean {
    loadingNew = null;
    return latestLoad.start();
  }

  async function openFolder(folder: EmailFolder): Promise<void> {
    const isLatest = cancelLoads();
    listScroll.top = 0;
    store.setState({ selectedEmailFolder: folder, selectedEmailId: null });
    progress.setState({ busy: 'first', failed: null, ended: false });
    await mails().fetchEmailList(0, { shouldMerge: isLatest });
    if (isLatest()) endLoad('first', listKey());
  }

  /**
   * Loads new mails page by page until a page contains a loaded mail, so that there is no gap. If the user is at the
   * top of the list, or after too many pages, the list starts again with the first page instead.
   */
  async function loadNew(key: string, isLatest: () => boolean): Promise<void> {
    const loadedUids = new Set((mails().emailList[key] ?? []).map(({ uid }) => String(uid)));
    const isKnown = ({ uid }: EmailMessage) => loadedUids.has(String(uid));
    for (let next = EMAIL_LIMIT; ; next += EMAIL_LIMIT) {
      const page = await loadPage(key, next - EMAIL_LIMIT, isLatest);
      if (!isLatest()) return;
      if (!page) {
        // Removes the new mails again, as they would hide the gap below them.
        store.setState(({ emailList }) => ({
          emailList: { ...emailList, [key]: (emailList[key] ?? []).filter(isKnown) },
        }));
        return;
      }
      if (page.length < EMAIL_LIMIT || page.some(isKnown)) return;
      if (!listScroll.top || next > MAX_NEW) {
        progress.setState({ ended: false });
        await mails().fetchEmailList(0, { shouldMerge: isLatest });
        return;
      }
    }
  }

  /** Loads new mails. Automatic refreshes show no progress, only failures. */
  async function refresh(isManual: boolean): Promise<void> {
    const key = listKey();
    const { busy } = progress.getState();
    if (!key || busy === 'refresh' || (busy && !isManual)) return;
    if (isManual) progress.setState({ busy: 'refresh', failed: null, ended: false });
    if (loadingNew) return loadingNew;
    const isLatest = latestLoad.start();
    loadingNew = loadNew(key, isLatest).then(() => {
      if (!isLatest()) return;
      loadingNew = null;
      endLoad('refresh', key);
    });
    return loadingNew;
  }

  /**
   * Loads older mails. Each page must start with the last loaded mail. If the page contains no loaded mail, mails were
   * deleted elsewhere and the rest moved up; if it contains only loaded mails, new ones have arrived above.
   */
  async function loadNextPage(): Promise<void> {
    await loadingNew;
    const key = listKey();
    const loadedMails = (key && mails().emailList[key]) || [];
    const { busy, ended } = progress.getState();
    if (!key || !loadedMails.length || busy || ended) return;
    const isLatest = latestLoad.start();
    progress.setState({ busy: 'next', failed: null });
    const uids = new Set(loadedMails.map(({ uid }) => String(uid)));
    const isKnown = ({ uid }: EmailMessage) => uids.has(String(uid));
    let offset = loadedMails.length - 1;
    let hasEnded = false;
    /** The distance to the offset of the next attempt; 0 if the page fits. */
    let step = 0;
    do {
      const page = await loadPage(key, offset, (mailPage) => isLatest() && mailPage.some(isKnown));
      if (!isLatest()) return;
      if (!page) return endLoad('next', key);
      hasEnded = page.length < EMAIL_LIMIT;
      const knownCount = page.filter(isKnown).length;
      if (!knownCount && !offset) {
        // More than a page of new mails has arrived.
        await loadNew(key, isLatest);
        if (isLatest()) endLoad('next', key, { ended: hasEnded });
        return;
      }
      if (!knownCount) step = 1 - EMAIL_LIMIT;
      else step = knownCount === EMAIL_LIMIT ? EMAIL_LIMIT - 1 : 0;
      offset = Math.max(0, offset + step);
    } while (step);
    endLoad('next', key, { ended: hasEnded });
  }

  return { progress, listScroll, listKey, cancelLoads, openFolder, refresh, loadNextPage };
}
