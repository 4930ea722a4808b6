import { ACCOUNTS } from '../account/seed';
import { DAY, HOUR, MINUTE } from '../core/clock';
import { part, type World } from '../core/world';
import { LETTERS, usualLetter } from './letters';
import { outreachPost } from './outreach';
import type { Mail, MailAccount } from './records';

export const PROVIDERS = ['163 邮箱', 'QQ 邮箱', '企业邮箱', 'Outlook', 'Gmail'].map((name, at) => ({
  id: at + 1,
  name,
}));
export const INBOX = 'INBOX';
const SENT = '&XfJT0ZAB-';
/** "[Archive]" only holds other folders; "已发送", "草稿箱", "垃圾邮件", "Offers & Orders". */
export const FOLDERS = [INBOX, '[Archive]', SENT, '&g0l6P3ux-', '&V4NXPpCuTvY-', 'Offers &- Orders'].map(
  (name) => ({ name, selectable: name !== '[Archive]' }),
);

export const mailAccounts = part('mail-accounts', ({ ago }): MailAccount[] => {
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

export const mails = part('mails', (): Mail[] => []);

const HELD_AT_FIRST = 47;

function put(world: World, { id: account_id }: MailAccount, mail: Partial<Mail> & { uid: number }): void {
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

/** The mails of a mailbox as its server has them now: a new one arrives every hour. */
export function mailsOf(world: World, account: MailAccount): Mail[] {
  const held = () => world.get(mails).filter(({ account_id }) => account_id === account.id);
  const bound = Date.parse(account.bound_at);
  const before = held();
  if (!before.length) {
    for (let uid = 1; uid <= HELD_AT_FIRST; uid += 1) {
      const age = HELD_AT_FIRST - uid;
      const date = new Date(bound - 5 * MINUTE - age * (age < LETTERS.length ? HOUR : DAY)).toISOString();
      put(world, account, { uid, date, is_seen: age > 3, ...(LETTERS[age] ?? usualLetter(uid)) });
    }
    put(world, account, { uid: 1, folder: SENT, is_seen: true, ...usualLetter(2), from: account.email });
  }
  const last = Math.max(
    HELD_AT_FIRST,
    ...before.filter(({ folder, outreach_id }) => folder === INBOX && !outreach_id).map(({ uid }) => uid),
  );
  const arrived = Math.floor((world.clock.now() - bound) / HOUR);
  for (let uid = last + 1; uid <= HELD_AT_FIRST + arrived; uid += 1)
    put(world, account, {
      uid,
      date: new Date(bound + (uid - HELD_AT_FIRST) * HOUR).toISOString(),
      ...usualLetter(uid),
    });
  const { sent, replies } = outreachPost(world, account);
  const known = new Set(before.map(({ outreach_id }) => outreach_id));
  for (const [folder, post] of [
    [SENT, sent],
    [INBOX, replies],
  ] as const)
    for (const mail of post)
      if (!known.has(mail.outreach_id)) put(world, account, { uid: mail.outreach_id ?? 0, folder, ...mail });
  return held();
}
