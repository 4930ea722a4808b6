import type { OutreachEmailAccount } from '@/outreach/model/mailbox';
import { ACCOUNTS } from '../account/seed';
import type { AgentRecord } from '../agents/records';
import { createdResponse, DAY, defineData, findOr404, HttpError, json } from '../core';
import { recordOrEmpty, routes, SECOND, type Call, type World } from '../core';
import { addMailAccount } from '../mailbox/accounts';

/** A mailbox from which assistants send mails. Its authorisation code is checked but not stored. */
interface Mailbox extends OutreachEmailAccount {
  user_id: string;
  email_address: string;
  created_at: string;
}

const VERIFICATION_TIME = 10 * SECOND;
const MAX_MAILBOXES = 10;

const mailboxes = defineData('outreach-mailboxes', ({ ago }): Mailbox[] => {
  const mailbox = (id: number, email_address: string, more: Partial<Mailbox> = {}): Mailbox => ({
    id,
    user_id: ACCOUNTS.complete.user_id,
    email_address,
    imap_user: email_address,
    status: 'OK',
    imap_host: 'imap.lanche.example',
    imap_port: 993,
    smtp_host: 'smtp.lanche.example',
    smtp_port: 465,
    last_error: null,
    created_at: ago(40 * DAY),
    ...more,
  });
  return [
    mailbox(1, 'lin@lanche.example'),
    // Still being verified when the first screen opens.
    mailbox(2, 'export@lanche.example', { status: 'PENDING', created_at: ago(0) }),
    mailbox(3, 'sales@lance.example', { status: 'CREDENTIALS', last_error: '授权码已失效，请重新授权' }),
    mailbox(4, 'old@lanche.example', { status: 'DISCONNECTED' }),
  ];
});

function withCurrentStatus(world: World, mailbox: Mailbox): Mailbox {
  if (mailbox.status === 'PENDING' && Date.parse(mailbox.created_at) + VERIFICATION_TIME <= world.clock.now())
    mailbox.status = 'OK';
  return mailbox;
}

export const mailboxesOf = (world: World, user_id: string): Mailbox[] =>
  world.ownedBy(mailboxes, user_id).map((mailbox) => withCurrentStatus(world, mailbox));

/** The mailbox set for an assistant, in any state. */
export function mailboxOf(world: World, agent: AgentRecord): Mailbox | undefined {
  const mailboxId = recordOrEmpty(agent.prompt_slots['schedule'])['email_account_id'];
  return mailboxesOf(world, agent.user_id).find(({ id }) => id === mailboxId);
}
export const canSend = (world: World, agent: AgentRecord): boolean =>
  mailboxOf(world, agent)?.status === 'OK';
/** Whether the assistant's mailbox has failed permanently, so that the user may select another one. */
export function hasLostMailbox(world: World, agent: AgentRecord): boolean {
  const status = mailboxOf(world, agent)?.status;
  return status !== undefined && status !== 'OK' && status !== 'PENDING';
}

function connect(call: Call) {
  const email_address = call.text('email_address');
  const all = mailboxesOf(call.world, call.me);
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email_address)) throw new HttpError(400, '邮箱地址格式不正确');
  const previous = all.find((mailbox) => mailbox.email_address === email_address);
  // Connecting a mailbox again renews its expired authorisation.
  if (previous?.status === 'OK' || previous?.status === 'PENDING') throw new HttpError(409, '该邮箱已经连接');
  const others = all.filter((mailbox) => mailbox !== previous && mailbox.status !== 'DISCONNECTED');
  if (others.length >= MAX_MAILBOXES) throw new HttpError(400, `最多连接 ${MAX_MAILBOXES} 个邮箱`);
  for (const field of ['imap_host', 'smtp_host', 'imap_password'])
    if (!call.text(field)) throw new HttpError(400, '请填写完整的服务器信息和授权码');
  // Simulates a rejected authorisation code.
  if (call.text('imap_password') === 'wrong')
    return json({ ok: false, message: 'IMAP 登录失败：授权码不正确' });
  const mailbox: Mailbox = {
    id: previous?.id ?? call.world.nextId('mailbox'),
    user_id: call.me,
    email_address,
    imap_user: call.text('imap_user') || email_address,
    status: 'PENDING',
    imap_host: call.text('imap_host'),
    imap_port: call.number('imap_port', 993),
    smtp_host: call.text('smtp_host'),
    smtp_port: call.number('smtp_port', 465),
    last_error: null,
    created_at: call.world.time(),
  };
  if (previous) Object.assign(previous, mailbox);
  else call.world.get(mailboxes).push(mailbox);
  // The user reads and answers the buyers' replies under 邮件.
  addMailAccount(call.world, call.me, email_address, { is_for_outreach: true });
  return createdResponse({ ok: true });
}

const toBody = ({ user_id: _owner, ...mailbox }: Mailbox) => mailbox;

const mine = (call: Call) => findOr404(mailboxesOf(call.world, call.me), call.params['id'], '邮箱不存在');

export default routes((on) => {
  on.get('/email-imap/accounts', (call) => ({
    accounts: mailboxesOf(call.world, call.me)
      .filter(({ status }) => call.flag('include_disconnected') || status !== 'DISCONNECTED')
      .map(toBody),
  }));
  on.post('/email-imap/accounts/connect', connect);
  on.get('/email-imap/accounts/:id/status', (call) => ({ account: toBody(mine(call)) }));
  on.delete('/email-imap/accounts/:id', (call) => {
    mine(call).status = 'DISCONNECTED';
    return { ok: true };
  });
  // LinkedIn is not available yet.
  on.get('/linkedin/accounts', () => ({ accounts: [] }));
});
