import { apiCall, jsonRequest, readBody, readList, type ApiResult } from '@/core/http';
import { outcomeOf } from '@/core/http/lost-answer';
import { downloadFile, type DownloadedFile } from '@/core/http/download-file';
import type {
  EmailAccount,
  EmailFolder,
  EmailMessage,
  EmailMessageDetail,
  EmailProviderOption,
} from './types';

interface Envelope<Data> {
  data?: Data | null;
  error?: string;
}
type Id = number | string;

/** Nothing in the place of the list is an empty one. */
const listOf = async <Item>(path: string): Promise<ApiResult<Item[]>> => {
  const answer = readList(await apiCall<Envelope<Item[]>>(path), ({ data }) => ({ items: data ?? [] }));
  return answer.error === undefined ? { data: answer.data.items, status: answer.status } : answer;
};

export const listEmailAccounts = () => listOf<EmailAccount>('/email-account');
export const listEmailProviders = () => listOf<EmailProviderOption>('/email-provider');
export const listEmailFolders = (account: Id) => listOf<EmailFolder>(`/email/${account}/folders`);

export interface NewEmailAccount {
  email_provider_id: Id;
  email: string;
  imap_username: string;
  /** The authorisation code: it goes into this request and nowhere else. */
  imap_secret: string;
}
export async function createEmailAccount(account: NewEmailAccount): Promise<ApiResult<EmailAccount>> {
  const answer = await apiCall<Envelope<EmailAccount>>('/email-account', jsonRequest('POST', account));
  const { status } = answer;
  const missing = 'Failed to create email account';
  if (answer.error === undefined && status !== 200 && status !== 201)
    return { error: answer.data?.error || missing, status };
  return outcomeOf(
    readBody(answer, ({ data }) => data, missing),
    listEmailAccounts,
    (accounts) => accounts.find(({ email }) => email === account.email),
  );
}
export const deleteEmailAccount = (account: Id): Promise<ApiResult> =>
  apiCall(`/email-account/${account}`, { method: 'DELETE' });

interface PageQuery {
  account_id: Id;
  folder: string;
  offset: number;
  limit: number;
}
export async function getEmailMessagesNew(query: PageQuery): Promise<ApiResult<EmailMessage[]>> {
  const answer = await apiCall<Envelope<EmailMessage[]>>('/email/messages', {}, { ...query, flags: true });
  // The mail server's refusal arrives in an answer that is otherwise well.
  if (answer.error === undefined && answer.data?.error)
    return { error: answer.data.error, status: answer.status };
  const page = readList(answer, ({ data }) => ({ items: data ?? [] }));
  return page.error === undefined ? { data: page.data.items, status: page.status } : page;
}
export const getEmailMessageDetailNew = async (message: Id): Promise<ApiResult<EmailMessageDetail>> =>
  readBody(
    await apiCall<Envelope<EmailMessageDetail>>(`/email/messages/${message}`, {}, { include_body: true }),
    ({ data }) => data,
  );
export const markEmailAsRead = (message: Id): Promise<ApiResult> =>
  apiCall(`/email/messages/${message}/read`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
  });
export const downloadEmailAttachmentNew = (message: Id, index: number): Promise<ApiResult<DownloadedFile>> =>
  downloadFile(`/email/messages/${message}/attachment/${index}`, { disposition: 'attachment' });
