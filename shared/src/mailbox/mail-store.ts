import { createStore, type StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { getGlobalStorageManager } from '@/core/storage';
import { latestRun } from '@/platform/latest-run';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { getEmailMessagesNew, listEmailAccounts, listEmailFolders, listEmailProviders } from './api';
import { mergePage, withoutReadSince } from './merge-page';
import type { EmailAccount, EmailFolder, EmailMessage, EmailProviderOption } from './types';

export const EMAIL_LIMIT = 15;
const CHOSEN_KEY = 'email.selected_account_id';
const CHOSEN_PLACE = { namespace: STORAGE_NAMESPACES.APP };

/** The user's own mailboxes and what has been read of them. It asks for nothing by itself: `mail-flow.ts` does. */
export interface EmailState {
  EMAIL_LIMIT: number;
  emailAccounts: EmailAccount[];
  emailProviders: EmailProviderOption[];
  selectedEmailAccount: EmailAccount | null;
  /** Those of the chosen mailbox that can hold mails. */
  emailFolders: EmailFolder[];
  selectedEmailFolder: EmailFolder | null;
  /** By `getEmailListKey`, in the service's order. */
  emailList: Readonly<Record<string, EmailMessage[]>>;
  selectedEmailId: EmailMessage['id'] | null;
  /** Lists of which the last page could not be read. */
  failedLists: Readonly<Record<string, boolean>>;
  refreshEmailAccounts(): Promise<ApiResult<EmailAccount[]>>;
  refreshEmailProviders(): Promise<ApiResult<EmailProviderOption[]>>;
  /** Also chooses the inbox, or else the first folder. Nothing without a mailbox, or once another one was asked for. */
  refreshEmailFolders(account?: EmailAccount | null): Promise<ApiResult<EmailFolder[]> | undefined>;
  setSelectedEmailAccount(account: EmailAccount | null): Promise<void>;
  setSelectedEmailFolder(folder: EmailFolder | null): void;
  setSelectedEmailId(id: EmailMessage['id'] | null): void;
  getEmailListKey(account: EmailAccount, folder: EmailFolder): string;
  /**
   * Gives the page; an empty one when it failed. Offset 0 begins the list anew unless `refresh` is set. A page that does not
   * fit when it comes leaves the list as it is.
   */
  fetchEmailList(
    offset: number,
    options?: { refresh?: boolean; fits?: (page: readonly EmailMessage[]) => boolean },
    account?: EmailAccount | null,
    folder?: EmailFolder | null,
  ): Promise<EmailMessage[] | undefined>;
}

/** The mailbox that was open last, on this device. */
export const readChosenAccount = async (): Promise<unknown> =>
  getGlobalStorageManager()
    .get(CHOSEN_KEY, CHOSEN_PLACE)
    .catch(() => null);

export function createEmailStore(): StoreApi<EmailState> {
  const [accountRun, folderRun] = [latestRun(), latestRun()];
  return createStore<EmailState>((set, get) => ({
    EMAIL_LIMIT,
    emailAccounts: [],
    emailProviders: [],
    selectedEmailAccount: null,
    emailFolders: [],
    selectedEmailFolder: null,
    emailList: {},
    selectedEmailId: null,
    failedLists: {},

    async refreshEmailAccounts() {
      const isLatest = accountRun();
      const answer = await listEmailAccounts();
      if (answer.error === undefined && isLatest()) set({ emailAccounts: answer.data });
      return answer;
    },
    async refreshEmailProviders() {
      const answer = await listEmailProviders();
      if (answer.error === undefined) set({ emailProviders: answer.data });
      return answer;
    },
    async refreshEmailFolders(account = get().selectedEmailAccount) {
      const isLatest = folderRun();
      if (!account) return undefined;
      const answer = await listEmailFolders(account.id);
      if (!isLatest()) return undefined;
      if (answer.error !== undefined) return answer;
      const folders = answer.data.filter(({ selectable }) => selectable);
      const chosen = folders.find(({ name }) => name === 'INBOX') ?? folders[0];
      set({ emailFolders: folders, ...(chosen && { selectedEmailFolder: chosen }) });
      return { data: folders, status: answer.status };
    },
    async setSelectedEmailAccount(account) {
      set({ selectedEmailAccount: account });
      const storage = getGlobalStorageManager();
      try {
        await (account
          ? storage.set(CHOSEN_KEY, String(account.id), CHOSEN_PLACE)
          : storage.remove(CHOSEN_KEY, CHOSEN_PLACE));
      } catch (failure) {
        console.warn('Failed to persist selectedEmailAccount:', failure);
      }
    },
    setSelectedEmailFolder: (selectedEmailFolder) => set({ selectedEmailFolder }),
    setSelectedEmailId: (selectedEmailId) => set({ selectedEmailId }),
    getEmailListKey: ({ id }, { name }) => `${id}-${name}`,
    async fetchEmailList(
      offset,
      { refresh = false, fits = () => true } = {},
      account = get().selectedEmailAccount,
      folder = get().selectedEmailFolder,
    ) {
      if (!account || !folder) return undefined;
      const key = get().getEmailListKey(account, folder);
      const asked = get().emailList[key] ?? [];
      const answer = await getEmailMessagesNew({
        account_id: account.id,
        folder: folder.name,
        offset,
        limit: EMAIL_LIMIT,
      });
      const hasFailed = answer.error !== undefined;
      if (hasFailed) console.error('Failed to fetch email list:', answer.error);
      const page = answer.error === undefined ? answer.data : [];
      set(({ emailList, failedLists }) => {
        const held = emailList[key] ?? [];
        const news = withoutReadSince(page, asked, held);
        return {
          failedLists: { ...failedLists, [key]: hasFailed },
          ...(!hasFailed &&
            fits(page) && {
              emailList: {
                ...emailList,
                [key]: offset > 0 || refresh ? mergePage(held, news, offset) : news,
              },
            }),
        };
      });
      return page;
    },
  }));
}
