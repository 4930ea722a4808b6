import { defineData, HOUR, MINUTE, SECOND, type SeedContext, type World } from '../../core';
import type { Goods } from '../../trade/goods';
import { LAMPS, tradeOf } from '../../trade/trade';
import { mailboxOf } from '../mailboxes';
import { agentOfMember, members } from '../pool/members';
import { sampleStateOf } from '../pool/sample-members';
import { recipientOf, type PoolMember, type SentMail, type StoredStep } from '../records';
import { AWAY, writeReply } from '../texts/replies';
import { withRareCases } from './rare-cases';

type Reaction = 'none' | 'opened' | 'often' | 'replied' | 'away' | 'bounced';
const REACTIONS = 'opened none often none opened away none opened bounced'.split(' ') as Reaction[];

/** Every mail that was sent or could not be sent. Records, badges, dashboards and overviews all count these. */
export const mails = defineData('outreach-mails', (seeding): SentMail[] =>
  withRareCases(
    seeding.world.get(members).flatMap((member) => seedMails(seeding, member)),
    seeding.ago(6 * MINUTE),
  ),
);

function seedMails({ world }: SeedContext, member: PoolMember): SentMail[] {
  const state = sampleStateOf(member);
  const [goods] = LAMPS.goods;
  const sent = member.plan?.steps.filter(({ executed_at }) => executed_at) ?? [];
  return sent.map((step, index) => {
    const mail = mailOf(world, member, step, step.executed_at ?? '');
    const hasReply = state === 'replied' && index === sent.length - 1;
    if (step.status === 'FAILED') mail.failure_reason = '收件服务器拒收：连接超时';
    else if (hasReply) addReaction(mail, 'replied', HOUR / 2, goods);
    else
      addReaction(
        mail,
        REACTIONS[(member.id + index) % REACTIONS.length] ?? 'none',
        // Between half an hour and several days.
        (HOUR / 2) * (1 + ((member.id * 7 + index) % 11) ** 2),
        goods,
      );
    return mail;
  });
}

function mailOf(world: World, member: PoolMember, step: StoredStep, sent_at: string): SentMail {
  const agent = agentOfMember(world, member);
  const mailbox = agent && mailboxOf(world, agent);
  const { id, sequence_no, subject, rationale } = step;
  return {
    // Offset against the step's id, so that mixing up the two ids fails visibly.
    id: id + 500_000,
    step_id: id,
    member_id: member.id,
    agent_id: member.agent_id,
    company_basic_id: member.company_basic_id,
    email_account_id: mailbox?.id ?? null,
    sender_email: mailbox?.email_address ?? '',
    sequence_no,
    ...recipientOf(step),
    subject,
    strategy: rationale,
    body_html: step.full_text,
    sent_at,
    failure_reason: null,
    bounced_at: null,
    bounce_reason: null,
    opened_at: [],
    replies: [],
  };
}

/** Adds the recipient's reaction to a mail; a reply comes three times as late as the first opening. */
function addReaction(
  mail: SentMail,
  reaction: Reaction,
  after: number,
  goods: Goods,
  /** Selects the text of a reply. */
  replyNumber = 0,
): void {
  const at = (times: number) => new Date(Date.parse(mail.sent_at) + times * after).toISOString();
  if (reaction === 'bounced') {
    mail.bounced_at = at(1);
    mail.bounce_reason = '550 5.1.1 The email account that you tried to reach does not exist.';
  }
  if (['opened', 'often', 'replied'].includes(reaction)) mail.opened_at.push(at(1));
  if (reaction === 'often') mail.opened_at.push(at(2), at(2.2));
  if (reaction !== 'replied' && reaction !== 'away') return;
  const isAway = reaction === 'away';
  mail.replies.push({
    event_id: mail.id * 10 + 1,
    at: at(3),
    is_auto_reply: isAway,
    is_read: isAway,
    ...(isAway ? { text: AWAY } : writeReply(replyNumber, mail.contact_name, goods)),
  });
}

/** Records a step's mail as sent. Half of those sent now are opened after 20 seconds; some get a reply after 60. */
export function sendMail(world: World, member: PoolMember, step: StoredStep, at: number): SentMail {
  const all = world.get(mails);
  const sent_at = new Date(at).toISOString();
  const previous = all.findIndex(({ step_id }) => step_id === step.id);
  if (previous >= 0) all.splice(previous, 1);
  const mail = mailOf(world, member, step, sent_at);
  const reactions: Reaction[] = ['replied', 'none', 'opened', 'none'];
  // The first mail of an assistant gets a reply, so that it can be tried out at once.
  const count = all.filter(({ agent_id }) => agent_id === member.agent_id).length;
  const reaction = reactions[count % reactions.length] ?? 'none';
  const [goods] = tradeOf(world, agentOfMember(world, member)?.user_id ?? '').goods;
  addReaction(mail, reaction, 20 * SECOND, goods, count / reactions.length);
  all.push(mail);
  Object.assign(step, { status: 'COMPLETED', is_approved: true, executed_at: sent_at, send_now_since: null });
  return mail;
}

/** Removes reactions that lie in the future. */
export function withoutFuture(world: World, mail: SentMail): SentMail {
  const current = world.time();
  const bounced_at = mail.bounced_at && mail.bounced_at <= current ? mail.bounced_at : null;
  return {
    ...mail,
    bounced_at,
    bounce_reason: bounced_at ? mail.bounce_reason : null,
    opened_at: mail.opened_at.filter((at) => at <= current),
    replies: mail.replies.filter(({ at }) => at <= current),
  };
}
export const mailsOfMember = (world: World, { id }: Pick<PoolMember, 'id'>): SentMail[] =>
  world
    .get(mails)
    .filter(({ member_id }) => member_id === id)
    .map((mail) => withoutFuture(world, mail));
