/** Servers of a known mail service, filled in when the user types an address. */
interface HostedMailboxPreset {
  imapHost: string;
  smtpHost: string;
  imapPort: string;
  smtpPort: string;
}
export const SSL_IMAP_PORT = '993';
export const SSL_SMTP_PORT = '465';

/** Known mail services. By default the hosts are "imap." and "smtp." plus the first domain. */
const SERVICES: readonly (readonly [domains: string, imapHost?: string, smtpHost?: string])[] = [
  ['qq.com foxmail.com'],
  ['163.com'],
  ['126.com'],
  ['yeah.net'],
  ['139.com'],
  ['138.com', 'mail.138.com', 'mail.138.com'],
  ['sina.com sina.cn'],
  ['sohu.com'],
  ['189.cn'],
  ['21cn.com'],
  ['tom.com'],
  ['feishu.cn'],
  ['aliyun.com'],
  ['mxhichina.com'],
  ['263.net'],
  ['88.com'],
  ['gmail.com googlemail.com'],
  [
    'yahoo.com yahoo.co.uk yahoo.com.hk yahoo.com.tw ymail.com rocketmail.com',
    'imap.mail.yahoo.com',
    'smtp.mail.yahoo.com',
  ],
  ['yandex.com yandex.ru ya.ru'],
  ['zoho.com zohomail.com'],
  ['secureserver.net', 'imap.secureserver.net', 'smtpout.secureserver.net'],
  ['icloud.com me.com mac.com', 'imap.mail.me.com', 'smtp.mail.me.com'],
];
export const HOSTED_MAILBOX_PRESETS: readonly { domains: readonly string[]; preset: HostedMailboxPreset }[] =
  SERVICES.map(([text, imapHost, smtpHost]) => {
    const domains = text.split(' ');
    return {
      domains,
      preset: {
        imapHost: imapHost ?? `imap.${domains[0]}`,
        smtpHost: smtpHost ?? `smtp.${domains[0]}`,
        imapPort: SSL_IMAP_PORT,
        smtpPort: SSL_SMTP_PORT,
      },
    };
  });

const readHostedMailboxDomain = (address: string): string =>
  address.includes('@')
    ? address
        .slice(address.lastIndexOf('@') + 1)
        .trim()
        .toLowerCase()
    : '';

/** Finds the mail service of an address by its domain, else by the next higher domain. */
export function resolveHostedMailboxPreset(address: string): HostedMailboxPreset | null {
  const labels = readHostedMailboxDomain(address).split('.');
  for (const index of labels.keys()) {
    const domain = labels.slice(index).join('.');
    const service = HOSTED_MAILBOX_PRESETS.find(({ domains }) => domains.includes(domain));
    if (service) return service.preset;
  }
  return null;
}
