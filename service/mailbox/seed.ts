import { ACCOUNTS } from '../account/seed';
import { DAY, HOUR, MINUTE } from '../core/clock';
import { defineData, type World } from '../core/world';
import { SPECIAL_MAILS, ordinaryMail } from './sample-mails';
import { outreachMails } from './outreach';
import type { Mail, MailAccount } from './records';

export const PROVIDERS = ['163 邮箱', 'QQ 邮箱', '企业邮箱', 'Outlook', 'Gmail'].map((name, index) => ({
  id: index + 1,
  name,
}));
export const INBOX = 'INBOX';
const SENT = '&XfJT0ZAB-';
/** "[Archive]" cannot hold mails; the encoded names read "已发送", "草稿箱", "垃圾邮件", "Offers & Orders". */
export const FOLDERS = [INBOX, '[Archive]', SENT, '&g0l6P3ux-', '&V4NXPpCuTvY-', 'Offers &- Orders'].map(
  (name) => ({ name, selectable: name !== '[Archive]' }),
);

export const mailAccounts = defineData('mail-accounts', ({ ago }): MailAccount[] => {
  const account = (id: number, email: string, more: Partial<MailAccount> = {}): MailAccount => ({
    id,
    user_id: ACCOUNTS.complete.user_id,
    email,
    bound_at: ago(0),
    ...more,
  });
  return [
    account(1, 'lin@lanche.example'),
    account(2, 'archive@lanche.example', { trouble: 'folders' }),
    account(3, 'old-sales@lanche.example', { trouble: 'login' }),
  ];
});

export const mails = defineData('mails', (): Mail[] => []);

const INITIAL_MAILS = 47;

function addMail(world: World, { id: account_id }: MailAccount, mail: Partial<Mail> & { uid: number }): void {
  world.get(mails).push({
    id: world.nextId('mail'),
    account_id,
    folder: INBOX,
    from: '',
    subject: '',
    body_html: '',
    body_text: '',
    date: world.time(),
    is_seen: false,
    attachments: [],
    ...mail,
  });
}

/** The current mails of a mailbox; a new one arrives every hour. */
export function mailsOf(world: World, account: MailAccount): Mail[] {
  const current = () => world.get(mails).filter(({ account_id }) => account_id === account.id);
  const bound = Date.parse(account.bound_at);
  const before = current();
  if (!before.length) {
    for (let uid = 1; uid <= INITIAL_MAILS; uid += 1) {
      const age = INITIAL_MAILS - uid;
      const date = new Date(
        bound - 5 * MINUTE - age * (age < SPECIAL_MAILS.length ? HOUR : DAY),
      ).toISOString();
      addMail(world, account, { uid, date, is_seen: age > 3, ...(SPECIAL_MAILS[age] ?? ordinaryMail(uid)) });
    }
    addMail(world, account, { uid: 1, folder: SENT, is_seen: true, ...ordinaryMail(2), from: account.email });
  }
  const last = Math.max(
    INITIAL_MAILS,
    ...before.filter(({ folder, outreach_id }) => folder === INBOX && !outreach_id).map(({ uid }) => uid),
  );
  const arrived = Math.floor((world.clock.now() - bound) / HOUR);
  for (let uid = last + 1; uid <= INITIAL_MAILS + arrived; uid += 1)
    addMail(world, account, {
      uid,
      date: new Date(bound + (uid - INITIAL_MAILS) * HOUR).toISOString(),
      ...ordinaryMail(uid),
    });
  const { sent, replies } = outreachMails(world, account);
  const existingIds = new Set(before.map(({ outreach_id }) => outreach_id));
  for (const [folder, post] of [
    [SENT, sent],
    [INBOX, replies],
  ] as const)
    for (const mail of post)
      if (!existingIds.has(mail.outreach_id))
        addMail(world, account, { uid: mail.outreach_id ?? 0, folder, ...mail });
  return current();
}
