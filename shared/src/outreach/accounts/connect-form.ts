import type { OutreachEmailAccountConnectRequest } from '../calls/accounts';
import { resolveHostedMailboxPreset, SSL_IMAP_PORT, SSL_SMTP_PORT } from './mailbox-presets';

/** Input for connecting a mailbox. The authorisation code is a secret: use it only in the request. */
interface ConnectForm {
  emailAddress: string;
  imapHost: string;
  imapPort: string;
  smtpHost: string;
  smtpPort: string;
  authCode: string;
}
export const createEmptyForm = (): ConnectForm => ({
  emailAddress: '',
  imapHost: '',
  imapPort: SSL_IMAP_PORT,
  smtpHost: '',
  smtpPort: SSL_SMTP_PORT,
  authCode: '',
});

/** Fills in the servers of a known mail service once; the user's later changes to them stay. */
export function withAddress(form: ConnectForm, emailAddress: string): ConnectForm {
  const preset = resolveHostedMailboxPreset(emailAddress);
  const isSameService = preset?.imapHost === resolveHostedMailboxPreset(form.emailAddress)?.imapHost;
  return { ...form, emailAddress, ...(isSameService ? {} : preset) };
}

const isPort = (text: string) => Number.isInteger(Number(text)) && Number(text) > 0;

export function checkConnectForm({ authCode, ...fields }: ConnectForm): string | null {
  if (!authCode || Object.values(fields).some((text) => !text.trim()))
    return '请填写完整的 IMAP 与 SMTP 信息';
  if (!isPort(fields.imapPort)) return '请输入正确的 IMAP 端口';
  if (!isPort(fields.smtpPort)) return '请输入正确的 SMTP 端口';
  return null;
}

export function toConnectRequest(form: ConnectForm): OutreachEmailAccountConnectRequest {
  const email_address = form.emailAddress.trim();
  return {
    email_address,
    imap_host: form.imapHost.trim(),
    imap_port: Number(form.imapPort),
    imap_user: email_address,
    imap_password: form.authCode,
    imap_encryption: 'SSL',
    smtp_host: form.smtpHost.trim(),
    smtp_port: Number(form.smtpPort),
    smtp_user: email_address,
    smtp_password: form.authCode,
  };
}
