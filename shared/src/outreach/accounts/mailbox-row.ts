import type { OutreachEmailAccount } from '../model/mailbox';

const OUTREACH_ACCOUNT_STATUS_LABEL: Readonly<Record<string, string>> = {
  OK: '已连接',
  PENDING: '验证中',
  CREDENTIALS: '需重新授权',
  ERROR: '异常',
  DISCONNECTED: '已断开',
};
const formatOutreachAccountStatus = (status: string | undefined): string =>
  OUTREACH_ACCOUNT_STATUS_LABEL[status?.toUpperCase() ?? ''] ?? status ?? '';

const formatEndpoint = (
  kind: 'IMAP' | 'SMTP',
  host: string | undefined,
  port: string | number | undefined,
): string | undefined => (host ? `${kind} ${host}${port ? `:${port}` : ''}` : undefined);

const joinMeta = (parts: readonly (string | null | undefined)[]): string | undefined =>
  parts.filter((part) => part?.trim()).join(' · ') || undefined;

export interface MailboxRow {
  key: string;
  title: string;
  status: string;
  meta: string | undefined;
}
export const toEmailAccountRow = (account: OutreachEmailAccount): MailboxRow => ({
  key: `email-${account.id}`,
  title: account.email_address || account.imap_user || `账号 #${account.id}`,
  status: formatOutreachAccountStatus(account.status),
  // The error comes first, since the end of the line may be truncated.
  meta: joinMeta([
    account.last_error,
    formatEndpoint('IMAP', account.imap_host, account.imap_port),
    formatEndpoint('SMTP', account.smtp_host, account.smtp_port),
  ]),
});
