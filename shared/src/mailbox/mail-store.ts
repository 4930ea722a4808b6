/*
 * Holds mailboxes, folders and mails in a zustand store, together with the requests that fill it.
 * Selecting a mailbox or a folder loads nothing by itself; the caller starts the loading that
 * follows. A fetched page is filed under the key of its mailbox and folder, and the same state
 * update records whether the request failed. The lists of mailboxes and folders come through two
 * store readings, which are created after the store because they write their answers into it.
 */
import { createStore, type StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
import { getGlobalStorageManager } from '@/core/storage';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { getEmailMessagesNew, listEmailAccounts, listEmailFolders, listEmailProviders } from './api';
import { mergePage, keepReadState } from './merge-page';
import type { EmailAccount, EmailFolder, EmailMessage, EmailProviderOption } from './types';

/**
 * Also marks the end of a folder: the loader takes a page with fewer than 15 mails as the last
 * one.
 */
export const EMAIL_LIMIT = 15;
const ACCOUNT_KEY = 'email.selected_account_id';
const ACCOUNT_STORAGE = { namespace: STORAGE_NAMESPACES.APP };

/** The user's mailboxes and their loaded mails. `mail-actions.ts` decides when to load. */
export interface EmailState {
  EMAIL_LIMIT: number;
  emailAccounts: EmailAccount[];
  emailProviders: EmailProviderOption[];
  selectedEmailAccount: EmailAccount | null;
  /** The folders of the selected mailbox that can contain mails. */
  emailFolders: EmailFolder[];
  selectedEmailFolder: EmailFolder | null;
  /** Mails by `getEmailListKey`, in the service's order. */
  emailList: Readonly<Record<string, EmailMessage[]>>;
  selectedEmailId: EmailMessage['id'] | null;
  /** Lists whose last page failed to load. */
  failedLists: Readonly<Record<string, boolean>>;
  refreshEmailAccounts(): Promise<ApiResult<EmailAccount[]>>;
  refreshEmailProviders(): Promise<ApiResult<EmailProviderOption[]>>;
  /** Also selects the inbox, or the first folder. Returns undefined if there is no mailbox. */
  refreshEmailFolders(account?: EmailAccount | null): Promise<ApiResult<EmailFolder[]> | undefined>;
  setSelectedEmailAccount(account: EmailAccount | null): Promise<void>;
  setSelectedEmailFolder(folder: EmailFolder | null): void;
  setSelectedEmailId(id: EmailMessage['id'] | null): void;
  getEmailListKey(account: EmailAccount, folder: EmailFolder): string;
  /**
   * Returns the page, or an empty one on failure. Offset 0 replaces the list unless `refresh` is set. The list only
   * changes if `shouldMerge` accepts the page.
   */
  fetchEmailList(
    offset: number,
    options?: { refresh?: boolean; shouldMerge?: (page: readonly EmailMessage[]) => boolean },
    account?: EmailAccount | null,
    folder?: EmailFolder | null,
  ): Promise<EmailMessage[] | undefined>;
}

/** The id of the last open mailbox, stored on this device. */
export const readStoredAccountId = async (): Promise<unknown> =>
  getGlobalStorageManager()
    .get(ACCOUNT_KEY, ACCOUNT_STORAGE)
    .catch(() => null);

export function createEmailStore(): StoreApi<EmailState> {
  const store: StoreApi<EmailState> = createStore((set, get) => ({
    EMAIL_LIMIT,
    emailAccounts: [],
    emailProviders: [],
    selectedEmailAccount: null,
    emailFolders: [],
    selectedEmailFolder: null,
    emailList: {},
    selectedEmailId: null,
    failedLists: {},

    // `accounts` is assigned after the store is created, which works because this runs on a call
    // and not during creation.
    refreshEmailAccounts: () => accounts.restart(),
    async refreshEmailProviders() {
      const response = await listEmailProviders();
      if (response.error === undefined) set({ emailProviders: response.data });
      return response;
    },
    // The default replaces undefined only, so an explicit null means that no mailbox is open and
    // stops the reading of folders.
    async refreshEmailFolders(account = get().selectedEmailAccount) {
      if (account) return folders.load(account.id);
      folders.stop();
      return undefined;
    },
    async setSelectedEmailAccount(account) {
      // Set before the first await, so a caller that does not wait for the storage sees the new
      // mailbox at once.
      set({ selectedEmailAccount: account });
      const storage = getGlobalStorageManager();
      try {
        await (account
          ? storage.set(ACCOUNT_KEY, String(account.id), ACCOUNT_STORAGE)
          : storage.remove(ACCOUNT_KEY, ACCOUNT_STORAGE));
      } catch (error) {
        // The mailbox stays selected in this session; only restoring it later depends on the
        // storage.
        console.warn('Failed to persist selectedEmailAccount:', error);
      }
    },
    setSelectedEmailFolder: (selectedEmailFolder) => set({ selectedEmailFolder }),
    setSelectedEmailId: (selectedEmailId) => set({ selectedEmailId }),
    // Account 1 with INBOX gives `1-INBOX`. Removing a mailbox drops its lists by the prefix `1-`,
    // which does not match `12-INBOX`.
    getEmailListKey: ({ id }, { name }) => `${id}-${name}`,
    async fetchEmailList(
      offset,
      { refresh = false, shouldMerge = () => true } = {},
      account = get().selectedEmailAccount,
      folder = get().selectedEmailFolder,
    ) {
      if (!account || !folder) return undefined;
      const key = get().getEmailListKey(account, folder);
      // Taken before the request, so that `keepReadState` gets both this list and the one at the
      // time of the answer. A mail opened in between stays read, even if the page still has it as
      // unread.
      const mailsAtRequest = get().emailList[key] ?? [];
      const response = await getEmailMessagesNew({
        account_id: account.id,
        folder: folder.name,
        offset,
        limit: EMAIL_LIMIT,
      });
      const hasFailed = response.error !== undefined;
      if (hasFailed) console.error('Failed to fetch email list:', response.error);
      const page = response.error === undefined ? response.data : [];
      // `shouldMerge` is asked after the answer has arrived, so a load that is no longer the
      // latest can refuse its page. `failedLists` changes even then. After a failure the loaded
      // mails stay, as the empty page is not merged.
      set(({ emailList, failedLists }) => {
        const currentMails = emailList[key] ?? [];
        const newMails = keepReadState(page, mailsAtRequest, currentMails);
        return {
          failedLists: { ...failedLists, [key]: hasFailed },
          ...(!hasFailed &&
            shouldMerge(page) && {
              emailList: {
                ...emailList,
                [key]: offset > 0 || refresh ? mergePage(currentMails, newMails, offset) : newMails,
              },
            }),
        };
      });
      return page;
    },
  }));
  const accounts = createStoreReading({
    read: () => listEmailAccounts(),
    // Adding or removing a mailbox replaces this array directly, and a list requested before that
    // no longer matches it.
    outdatedByChangeOf: () => store.getState().emailAccounts,
    show: (_, answer) => answer && store.setState({ emailAccounts: answer.data }),
  });
  const folders = createStoreReading({
    read: (accountId: EmailAccount['id']) => listEmailFolders(accountId),
    show(_, answer) {
      if (!answer) return;
      const emailFolders = answer.data.filter(({ selectable }) => selectable);
      const chosen = emailFolders.find(({ name }) => name === 'INBOX') ?? emailFolders[0];
      // Without a selectable folder the selection is left alone; `openAccount` has already set it
      // to null.
      store.setState({ emailFolders, ...(chosen && { selectedEmailFolder: chosen }) });
    },
  });
  return store;
}
