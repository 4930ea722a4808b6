import { apiCall, JSON_TYPE, readBody, readList, sendChange, type ApiResult } from '@/core/http';
import { mimeTypeOfName } from '@/platform/mime';
import { downloadNamedFile, type DownloadedFile } from '@/core/http/download-named-file';
import { flag, idOrText, listOf, number, record, text, type Reader } from '@/core/http/read-record';
import type {
  EmailAccount,
  EmailAttachment,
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

/** Reads a list; a missing one counts as empty. */
const list = async <Item>(path: string, read: Reader<Item>): Promise<ApiResult<Item[]>> => {
  const response = readList(await apiCall<Envelope<unknown>>(path), ({ data }) => ({
    items: listOf(read)(data ?? []),
  }));
  return response.error === undefined ? { data: response.data.items, status: response.status } : response;
};

export const listEmailAccounts = () =>
  list('/email-account', record<EmailAccount>({ id: idOrText, email: text }, { required: ['id', 'email'] }));
export const listEmailProviders = () =>
  list(
    '/email-provider',
    record<EmailProviderOption>({ id: idOrText, name: text }, { required: ['id', 'name'] }),
  );
export const listEmailFolders = (account: Id) =>
  list(
    `/email/${encodeURIComponent(account)}/folders`,
    record<EmailFolder>({ name: text, selectable: flag }, { required: ['name'] }),
  );

export interface NewEmailAccount {
  email_provider_id: Id;
  email: string;
  imap_username: string;
  /** The authorisation code; never stored or logged. */
  imap_secret: string;
}
export const createEmailAccount = (account: NewEmailAccount): Promise<ApiResult<EmailAccount>> =>
  sendChange(
    'POST',
    '/email-account',
    account,
    {
      isCostly: false,
      read: listEmailAccounts,
      idsOf: (accounts) => accounts.map(({ id }) => id),
      find: (accounts, isNew) => accounts.find(({ id, email }) => email === account.email && isNew(id)),
    },
    { parse: readNewAccount },
  );
function readNewAccount(response: ApiResult<Envelope<EmailAccount>>): ApiResult<EmailAccount> {
  const { status } = response;
  const missing = 'Failed to create email account';
  if (response.error === undefined && status !== 200 && status !== 201)
    return { error: response.data?.error || missing, status };
  return readBody(response, ({ data }) => data, missing);
}
export const deleteEmailAccount = (account: Id): Promise<ApiResult> =>
  sendChange('DELETE', `/email-account/${encodeURIComponent(account)}`, null, 'repeatable');

interface PageQuery {
  account_id: Id;
  folder: string;
  offset: number;
  limit: number;
}
const mailFields = record<EmailMessage>(
  {
    id: idOrText,
    uid: idOrText,
    from: text,
    from_email: text,
    from_avatar: record<{ color?: string }>({ color: text }),
    subject: text,
    preview: text,
    date: text,
    is_seen: flag,
  },
  { required: ['id'] },
);
/** Uses the id if the uid is missing, as mails without a uid would count as the same mail. */
const readMessage: Reader<EmailMessage> = (value) => {
  const mail = mailFields(value);
  return mail && { ...mail, uid: mail.uid ?? mail.id };
};
export async function getEmailMessagesNew(query: PageQuery): Promise<ApiResult<EmailMessage[]>> {
  const response = await apiCall<Envelope<unknown>>('/email/messages', {}, { ...query, flags: true });
  // Errors of the mail server arrive in a successful response.
  if (response.error === undefined && response.data?.error)
    return { error: response.data.error, status: response.status };
  const page = readList(response, ({ data }) => ({ items: listOf(readMessage)(data ?? []) }));
  return page.error === undefined ? { data: page.data.items, status: page.status } : page;
}
const attachment = record<EmailAttachment>({ filename: text, content_type: text, size: number });
const readDetail = record<EmailMessageDetail>({
  from: text,
  subject: text,
  internaldate: text,
  body_html: text,
  body_text: text,
  // Unreadable attachments stay as placeholders, because attachments are requested by index.
  attachments: listOf((value) => attachment(value) ?? {}),
});
const messagePath = (message: Id): string => `/email/messages/${encodeURIComponent(message)}`;
export const getEmailMessageDetailNew = async (
  message: Id,
  signal: AbortSignal | null = null,
): Promise<ApiResult<EmailMessageDetail>> =>
  readBody(
    await apiCall<Envelope<unknown>>(messagePath(message), { signal }, { include_body: true }),
    ({ data }) => readDetail(data),
  );
export const markEmailAsRead = (message: Id): Promise<ApiResult> =>
  sendChange('POST', `${messagePath(message)}/read`, null, 'bestEffort', { headers: JSON_TYPE });
export const downloadEmailAttachmentNew = (
  message: Id,
  index: number,
  name?: string | null,
): Promise<ApiResult<DownloadedFile>> =>
  downloadNamedFile(
    `${messagePath(message)}/attachment/${index}`,
    { disposition: 'attachment' },
    mimeTypeOfName(name ?? ''),
  );
