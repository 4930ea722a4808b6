import { DAY, defineData, HOUR, MINUTE, type World } from '../core';
import { SPECIAL_MAILS, ordinaryMail, WELCOME } from './sample-mails';
import { outreachMails } from './outreach';
import { INBOX, newMail, SENT, type Mail, type MailAccount } from './records';

export const PROVIDERS = ['163 邮箱', 'QQ 邮箱', '企业邮箱', 'Outlook', 'Gmail'].map((name, index) => ({
  id: index + 1,
  name,
}));
/** "[Archive]" cannot hold mails; the encoded names read "已发送", "草稿箱", "垃圾邮件", "Offers & Orders". */
export const FOLDERS = [INBOX, '[Archive]', SENT, '&g0l6P3ux-', '&V4NXPpCuTvY-', 'Offers &- Orders'].map(
  (name) => ({ name, selectable: name !== '[Archive]' }),
);

export const mails = defineData('mails', (): Mail[] => []);

const INITIAL_MAILS = 47;

function addMail(world: World, { id: account_id }: MailAccount, mail: Partial<Mail> & { uid: number }): void {
  world.get(mails).push({ ...newMail(world.nextId('mail'), account_id, world.time()), ...mail });
}

function addInitialMails(world: World, account: MailAccount): void {
  if (account.is_for_outreach) return addMail(world, account, { uid: 1, date: account.bound_at, ...WELCOME });
  for (let uid = 1; uid <= INITIAL_MAILS; uid += 1) {
    // The special mails are the newest, an hour apart; the others are a day apart.
    const age = INITIAL_MAILS - uid;
    const time = Date.parse(account.bound_at) - 5 * MINUTE - age * (age < SPECIAL_MAILS.length ? HOUR : DAY);
    const content = SPECIAL_MAILS[age] ?? ordinaryMail(uid);
    addMail(world, account, { uid, date: new Date(time).toISOString(), is_seen: age > 3, ...content });
  }
  addMail(world, account, { uid: 1, folder: SENT, is_seen: true, ...ordinaryMail(2), from: account.email });
}

/** Adds a mail for each hour since the mailbox was bound, unless it has been added already. */
function addHourlyMails(world: World, account: MailAccount, existingMails: readonly Mail[]): void {
  const bound = Date.parse(account.bound_at);
  const uids = existingMails
    .filter(({ folder, outreach_id }) => folder === INBOX && !outreach_id)
    .map(({ uid }) => uid);
  const last = Math.max(INITIAL_MAILS, ...uids);
  const hours = Math.floor((world.clock.now() - bound) / HOUR);
  for (let uid = last + 1; uid <= INITIAL_MAILS + hours; uid += 1) {
    const date = new Date(bound + (uid - INITIAL_MAILS) * HOUR).toISOString();
    addMail(world, account, { uid, date, ...ordinaryMail(uid) });
  }
}

/** Adds the mails that the outreach assistants sent from this mailbox, and the replies to them. */
function addOutreachMails(world: World, account: MailAccount, existingMails: readonly Mail[]): void {
  const existingIds = new Set(existingMails.map(({ outreach_id }) => outreach_id));
  for (const mail of outreachMails(world, account))
    if (!existingIds.has(mail.outreach_id)) addMail(world, account, { uid: mail.outreach_id ?? 0, ...mail });
}

/** The mails of a mailbox. Those that have arrived since the last call are added first. */
export function mailsOf(world: World, account: MailAccount): Mail[] {
  const readMails = () => world.get(mails).filter(({ account_id }) => account_id === account.id);
  const existingMails = readMails();
  if (!existingMails.length) addInitialMails(world, account);
  if (!account.is_for_outreach) addHourlyMails(world, account, existingMails);
  addOutreachMails(world, account, existingMails);
  return readMails();
}
