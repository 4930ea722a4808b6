import type { AnswerScript } from '../../chat/scripts/script';
import { escapeHtml } from '../../core/responses';
import { DAY } from '../../core/clock';
import type { World } from '../../core/world';
import type { PlanChange, PlanRevision, PoolMember, StoredStep } from '../records';
import { recordOrEmpty } from '../../agents/merge';
import { tradeOf } from '../../trade/trade';
import { agentOfMember, members } from './members';
import { isOpen } from './status';

const NUMBERS = '一二三四五六七';
function readChange(text: string): PlanChange {
  const [, count = ''] = /(\d+|[一二两三四五六七])\s*天/.exec(text) ?? [];
  const days = Number(count) || NUMBERS.indexOf(count.replace('两', '二')) + 1 || 1;
  if (/推迟|延后|晚(?!上|间)|往后/.test(text)) return { kind: 'move', days };
  if (/提前|早(?!上|晨)/.test(text)) return { kind: 'move', days: -days };
  return /删|去掉|取消|少发/.test(text)
    ? { kind: 'drop' }
    : { kind: 'write', request: text.replace(/^帮我修改.*?」[：:]\s*/s, '') };
}

const openSteps = (member: PoolMember | undefined): StoredStep[] =>
  member?.left ? [] : (member?.plan?.steps.filter(isOpen) ?? []);
const findMember = (world: World, mission: string) =>
  world.get(members).find(({ id }) => mission === `mission ${id}`);

const senderOf = (world: World, member: PoolMember): string => {
  const agent = agentOfMember(world, member);
  const { sender_name } = recordOrEmpty(agent?.prompt_slots['sender']);
  return typeof sender_name === 'string' && sender_name
    ? sender_name
    : agent
      ? tradeOf(world, agent.user_id).sender
      : '';
};

/** Carries out a change that an answer has announced. */
export function revisePlan(world: World, { mission, change }: PlanRevision): void {
  const member = findMember(world, mission);
  const steps = openSteps(member);
  const [next] = steps;
  const last = steps.at(-1);
  if (!member?.plan || !next || !last) return;
  if (change.kind === 'move')
    for (const step of steps) {
      const due = Date.parse(step.scheduled_at) + change.days * DAY;
      step.scheduled_at = new Date(Math.max(due, world.clock.now())).toISOString();
    }
  else if (change.kind === 'drop') last.status = 'CANCELLED';
  else {
    next.subject = `A short note for ${next.contact_name || 'you'}`;
    next.full_text = `<p>Hi ${escapeHtml(next.contact_name.split(' ')[0] || 'there')},</p><p>May I send you two samples and our price list? A short “yes” is enough.</p><p>Best regards,<br>${escapeHtml(senderOf(world, member))}</p>`;
    next.rationale = `按你的要求改写：${change.request.slice(0, 60)}`;
  }
  member.plan.updated_at = world.time();
}

const describeStep = ({ contact_name, contact_email, sequence_no }: StoredStep) =>
  `给 ${contact_name || contact_email} 的第 ${sequence_no} 封邮件`;

function describeChange(change: PlanChange, steps: StoredStep[], next: StoredStep, last: StoredStep): string {
  if (change.kind === 'drop') return `${describeStep(last)}已经取消，其余的照旧。`;
  if (change.kind === 'write') return `${describeStep(next)}已经按你的要求改写，更短，只问一个问题。`;
  const direction = change.days < 0 ? '提前' : '推迟';
  return `待发送的 ${steps.length} 封邮件都${direction}了 ${Math.abs(change.days)} 天。`;
}

/** The script of the chat about one company's plan. The plan changes once the answer has announced it. */
export const revisionScript =
  (world: World, mission: string): AnswerScript =>
  (reply, { text }) => {
    const steps = openSteps(findMember(world, mission));
    const [next] = steps;
    const last = steps.at(-1);
    reply.step('查看当前触达计划', [`还有 ${steps.length} 封邮件待发送`]);
    if (!next || !last) {
      reply.endSteps().say('这家公司没有待发送的邮件，计划不需要调整。');
      return {};
    }
    const change = readChange(text);
    reply
      .step('调整触达计划')
      .endSteps()
      .say(`${describeChange(change, steps, next, last)}\n\n可以回到「触达概览」查看新的计划。`)
      .applyOutcome({ revision: { mission, change } });
    return {};
  };
