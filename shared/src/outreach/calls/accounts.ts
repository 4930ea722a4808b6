import { apiCall, readBody, sendChange, type ApiResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';
import { idOrText, listOf, number, recordWithoutNulls, text, type Reader } from '@/core/http/read-record';
import type { OutreachEmailAccount, OutreachLinkedInAccount } from '../model/mailbox';

/** The accounts from which assistants send. */

interface AccountsScope {
  scopeAll?: boolean;
  /** Includes disconnected accounts, so that a form can show its current selection. */
  includeDisconnected?: boolean;
}
export interface OutreachEmailAccountConnectRequest {
  email_address: string;
  imap_host: string;
  imap_port: number;
  imap_user: string;
  imap_password: string;
  imap_encryption: 'SSL';
  smtp_host: string;
  smtp_port: number;
  smtp_user: string;
  smtp_password: string;
}

async function listAccounts<Account>(
  path: string,
  read: Reader<Account>,
  scope: AccountsScope,
): Promise<ApiResult<Account[]>> {
  const query = {
    scope: scope.scopeAll ? 'all' : undefined,
    include_disconnected: scope.includeDisconnected ? '1' : undefined,
  };
  return readBody(
    await apiCall<{ accounts?: unknown }>(path, {}, query),
    ({ accounts }) => listOf(read)(accounts) ?? [],
  );
}
const readMailbox = recordWithoutNulls<OutreachEmailAccount>(
  {
    id: number,
    email_address: text,
    imap_user: text,
    status: text,
    imap_host: text,
    imap_port: idOrText,
    smtp_host: text,
    smtp_port: idOrText,
    last_error: text,
  },
  { required: ['id'] },
);
export const listOutreachEmailAccounts = (scope: AccountsScope = {}) =>
  listAccounts('/email-imap/accounts', readMailbox, scope);
const readLinkedIn = recordWithoutNulls<OutreachLinkedInAccount>(
  {
    id: number,
    status: text,
    display_name: text,
    linkedin_public_id: text,
    bound_agent: recordWithoutNulls<{ name?: string }>({ name: text }),
  },
  { required: ['id'] },
);
export const listLinkedInAccounts = (scope: AccountsScope = {}) =>
  listAccounts('/linkedin/accounts', readLinkedIn, scope);

type ConnectResponse = { ok?: boolean; message?: string } | null;

/** False for a mailbox that needs a new authorization code; the list contains these too. */
const isConnectedNow = ({ status }: OutreachEmailAccount): boolean =>
  ['OK', 'PENDING'].includes(status?.toUpperCase() ?? '');

export async function connectOutreachEmailAccount(
  account: OutreachEmailAccountConnectRequest,
): Promise<ApiResult<{ ok: boolean }>> {
  const response = await sendChange<ConnectResponse | 'found in list', OutreachEmailAccount[]>(
    'POST',
    '/email-imap/accounts/connect',
    account,
    {
      isCostly: false,
      read: listOutreachEmailAccounts,
      // In the list before the request. A mailbox that is connected again keeps its id, but must count as new.
      idsOf: (accounts) => accounts.filter(isConnectedNow).map(({ id }) => id),
      // In the list after the request, if the response leaves open whether the mailbox was connected.
      find: (accounts, isNew) =>
        accounts.some(
          (found) =>
            found.email_address === account.email_address && isConnectedNow(found) && isNew(found.id),
        )
          ? 'found in list'
          : undefined,
    },
  );
  if (response.error !== undefined) return response;
  // A refused login is reported with another success status.
  const isConnected =
    response.data === 'found in list' || (response.status === 201 && response.data?.ok === true);
  return isConnected
    ? { data: { ok: true }, status: 201 }
    : { data: response.data, error: REFUSED, status: response.status };
}

/** Makes the service check whether the mailbox works. */
export const refreshOutreachEmailAccountStatus = async (
  id: number,
): Promise<ApiResult<OutreachEmailAccount>> =>
  readBody(
    await apiCall<{ account?: OutreachEmailAccount }>(`/email-imap/accounts/${id}/status`),
    ({ account }) => account,
    '刷新状态失败',
  );
export async function disconnectOutreachEmailAccount(id: number): Promise<ApiResult<true>> {
  const response = await sendChange<{ ok?: boolean }>(
    'DELETE',
    `/email-imap/accounts/${id}`,
    null,
    'repeatable',
  );
  return readBody(
    response,
    ({ ok }) => (response.status === 204 || ok === true ? true : undefined),
    '断开失败',
  );
}
