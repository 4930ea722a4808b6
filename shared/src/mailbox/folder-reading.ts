import { createStore, type StoreApi } from 'zustand';
import { latestRun } from '@/platform/latest-run';
import { EMAIL_LIMIT, type EmailState } from './mail-store';
import type { EmailFolder, EmailMessage } from './types';

/** Mailboxes, the folders of one, the first page of a folder, its new mails, older ones. */
type Load = 'accounts' | 'folders' | 'first' | 'refresh' | 'next';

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

/** Reads the open folder: its first page, new mails, older ones. Whatever is opened next ends what is under way. */
export function createFolderReading(store: StoreApi<EmailState>) {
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

  /** Something else is opened. Gives whether it is still the last. */
  function startAnew(): () => boolean {
    arriving = null;
    return run();
  }

  async function openFolder(folder: EmailFolder): Promise<void> {
    const isLatest = startAnew();
    listPlace.top = 0;
    store.setState({ selectedEmailFolder: folder, selectedEmailId: null });
    progress.setState({ busy: 'first', failed: null, ended: false });
    await mails().fetchEmailList(0, { fits: isLatest });
    if (isLatest()) end('first', listKey());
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
  async function refresh(isAsked: boolean): Promise<void> {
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

  return { progress, listPlace, listKey, startAnew, openFolder, refresh, readNextPage };
}
