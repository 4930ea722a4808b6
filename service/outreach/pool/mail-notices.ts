import type { AgentRecord } from '../../agents/records';
import type { World } from '../../core';
import type { InboxMessage } from '../../shell/records';
import { inbox } from '../../shell/seed';
import { notify } from '../notify';
import type { PoolMember, StoredStep } from '../records';
import { companyOfMember, members, poolOf } from './members';
import { findHandoffReview } from './reviews';
import { isAwaiting } from './status';

/** Tells the user which mails await approval: one notice for each assistant, as long as the user has not read it. */

const isOpenNotice = ({ event_key, approval_state, payload }: InboxMessage): boolean =>
  event_key === 'step_approval' && approval_state === 'pending' && payload.step_ids !== undefined;

const titleFor = (count: number): string => `有 ${count} 封开发信等待你确认`;

/** Adds the new mails to a company to the assistant's notice. */
export function announceMails(world: World, agent: AgentRecord, member: PoolMember): void {
  const unread = world
    .get(inbox)
    .find((message) => isOpenNotice(message) && !message.is_read && message.agent_id === agent.id);
  const known = new Set(unread?.payload.step_ids);
  const isAnnounced = (step: StoredStep) => isAwaiting(step) && known.has(step.id);
  const companies = poolOf(world, agent.id).filter(
    (other) => other === member || other.plan?.steps.some(isAnnounced),
  );
  const steps = companies.flatMap(({ plan }) => plan?.steps.filter(isAwaiting) ?? []);
  const name = companyOfMember(world, member)?.display_name ?? '';
  const isOne = companies.length === 1;
  const title = titleFor(steps.length);
  const body = `给 ${name}${isOne ? ' ' : ` 等 ${companies.length} 家客户`}的开发信已写好，确认后发送。`;
  const message = unread ?? notify(world, agent, 'step_approval', title, body, name);
  const step_ids = steps.map(({ id }) => id);
  // Without a company the notice opens the whole pool.
  Object.assign(message, { title, body, payload: isOne ? { ...message.payload, step_ids } : { step_ids } });
}

/** Counts in each notice only the mails that still await approval, and closes it once there are none. */
export function updateMailNotices(world: World): void {
  const open = world.get(inbox).filter(isOpenNotice);
  if (!open.length) return;
  // Once a buyer has replied, the next mails no longer await approval.
  const planned = world.get(members).filter((member) => !findHandoffReview(world, member));
  const awaiting = new Set(
    planned.flatMap(({ plan }) => plan?.steps.filter(isAwaiting).map(({ id }) => id) ?? []),
  );
  for (const message of open) {
    const count = message.payload.step_ids?.filter((id) => awaiting.has(id)).length;
    Object.assign(
      message,
      count ? { title: titleFor(count) } : { approval_state: 'approved', is_read: true },
    );
  }
}
