import type { AnswerScript } from '../../chat/scripts/script';
import { DAY } from '../../core/clock';
import type { World } from '../../core/world';
import { clausesOf, countOf, positionOf } from '../../edit-requests/read-request';
import type { PlanChange, PlanRevision, PoolMember, StoredStep } from '../records';
import { editMailBy } from '../texts/edit-mail';
import type { MailDraft } from '../texts/mail-edit';
import { quoteMail } from '../texts/quoted-mail';
import { agentOfMember, members } from './members';
import { senderOf } from './sender';
import { isOpen } from './status';

const openSteps = (member: PoolMember | undefined): StoredStep[] =>
  member?.left ? [] : (member?.plan?.steps.filter(isOpen) ?? []);
const findMember = (world: World, mission: string) =>
  world.get(members).find(({ id }) => mission === `mission ${id}`);

/** Only words that the user has approved are sent, so an approved mail awaits approval again. */
function rewrite(step: StoredStep, { mail, request }: Extract<PlanChange, { kind: 'write' }>): void {
  Object.assign(step, mail, { rationale: `按你的要求改写：${request.slice(0, 60)}` });
  if (step.is_approved && !step.is_released)
    Object.assign(step, { status: 'AWAITING_APPROVAL', is_approved: false, send_now_since: null });
}

/** Carries out the changes that an answer has announced, except in mails that were approved meanwhile. */
export function revisePlan(world: World, { mission, changes }: PlanRevision): void {
  const member = findMember(world, mission);
  if (!member?.plan) return;
  for (const change of changes)
    for (const step of openSteps(member).filter(({ step_key }) => change.step_keys.includes(step_key)))
      if (change.kind === 'move') {
        const due = Date.parse(step.scheduled_at) + change.days * DAY;
        step.scheduled_at = new Date(Math.max(due, world.clock.now())).toISOString();
      } else if (change.kind === 'drop') step.status = 'CANCELLED';
      else if (change.was_approved || !step.is_approved) rewrite(step, change);
  member.plan.updated_at = world.time();
}

const describeStep = ({ contact_name, contact_email, sequence_no }: StoredStep) =>
  `给 ${contact_name || contact_email} 的第 ${sequence_no} 封邮件`;

/** The words before a request that was started from a mail or a company. */
const PRESET = /^帮我(?:修改这条触达动作的文案：「([^」]*)」|对该公司的触达计划进行以下修改)[：:]\s*/;

/** The mail in question: of the named person, with the named number; undefined if it is not among those to be sent. */
function findStep(steps: readonly StoredStep[], text: string): StoredStep | undefined {
  const named = steps.filter(({ contact_name }) => contact_name && text.includes(contact_name));
  const candidates = named.length ? named : steps;
  const position = positionOf(text, '封');
  if (position === -1) return candidates.at(-1);
  return position === undefined
    ? candidates[0]
    : candidates.find(({ sequence_no }) => sequence_no === position + 1);
}

const ABILITIES = `我能做的修改有：

- 改短、更客气、只问一个问题
- 加上企业档案里的产品、姓名、起订量、交期、打样时间、认证、付款方式等
- 删掉第几段、第几句，或关于某一点的内容
- 把“旧的”改成“新的”，包括主题、称呼、署名和数字
- 推迟或提前几天，取消第几封`;

interface Plan {
  steps: StoredStep[];
  step: StoredStep;
  changes: PlanChange[];
  notes: string[];
}

/** Moves mails, or cancels one. Returns false for any other request. */
function changeTimes({ steps, step, changes, notes }: Plan, clause: string): boolean {
  const isNamed = /第.封|这封|最后一封/.test(clause);
  const moved = /推迟|延后|往后|晚.{0,3}(?:天|周|发)/.test(clause)
    ? 1
    : /提前|早.{0,3}(?:天|周|发)/.test(clause)
      ? -1
      : 0;
  if (moved) {
    if (/(?:推迟|延后|提前)到/.test(clause)) return false;
    const days = countOf(clause, '天') ?? (countOf(clause, '周|个星期|星期') ?? 1 / 7) * 7;
    const isLater = (one: StoredStep) =>
      one.contact_id === step.contact_id && one.sequence_no >= step.sequence_no;
    // Later mails to the same person keep their distance.
    const selected = isNamed ? steps.filter(isLater) : steps;
    changes.push({ kind: 'move', days: moved * days, step_keys: selected.map(({ step_key }) => step_key) });
    const what = isNamed
      ? `${describeStep(step)}${selected.length > 1 ? '和之后的邮件' : ''}`
      : `待发送的 ${steps.length} 封邮件都`;
    notes.push(`${what}${moved < 0 ? '提前' : '推迟'}了 ${days} 天`);
    return true;
  }
  if (!/封/.test(clause) || !/删|去掉|取消|少发|不发|别发/.test(clause) || /段|句/.test(clause)) return false;
  const dropped = isNamed ? step : (steps.at(-1) ?? step);
  changes.push({ kind: 'drop', step_keys: [dropped.step_key] });
  notes.push(`取消了${describeStep(dropped)}，其余的照旧`);
  return true;
}

/** The script of the chat about one company's plan. The plan changes once the answer has announced it. */
export const revisionScript =
  (world: World, mission: string): AnswerScript =>
  (reply, { text, trade, wishes, translate = String }) => {
    const member = findMember(world, mission);
    const agent = member && agentOfMember(world, member);
    const steps = openSteps(member);
    reply.step('查看当前触达计划', [`还有 ${steps.length} 封邮件待发送`]);
    if (!steps.length || !agent) {
      reply.endSteps().say('这家公司没有待发送的邮件，计划不需要调整。');
      return {};
    }
    const step = findStep(steps, text);
    if (!step) {
      const open = steps.map((one) => `- ${describeStep(one)}`).join('\n');
      reply.endSteps().say(`你说的那封邮件不在待发送的邮件里，计划没有改动。待发送的有：\n\n${open}`);
      return {};
    }
    const request = text.replace(PRESET, '').trim();
    const plan: Plan = { steps, step, changes: [], notes: [] };
    const context = { trade: { ...trade, sender: senderOf(agent, trade) }, wishes, translate };
    const edits = clausesOf(request).filter((clause) => !changeTimes(plan, clause));
    const draft: MailDraft = { subject: step.subject, full_text: step.full_text };
    const { mail, notes: edited, unknown: left } = editMailBy(draft, edits, context);
    const isRewritten = mail !== draft;
    const was_approved = step.is_approved;
    if (isRewritten)
      plan.changes.push({ kind: 'write', step_keys: [step.step_key], mail, request, was_approved });

    const unknown = left.map((clause) => `“${clause}”`).join('、');
    const notes = [...plan.notes, ...edited].map((note) => `- ${note}`).join('\n');
    if (!plan.changes.length) {
      reply
        .endSteps()
        .say(
          [`计划没有改动。${unknown && `${unknown}我还做不到。`}`, notes, ABILITIES]
            .filter(Boolean)
            .join('\n\n'),
        );
      return {};
    }
    reply
      .step('调整触达计划')
      .endSteps()
      .say(
        [
          `${isRewritten ? `${describeStep(step)}改写如下` : '计划这样调整'}：`,
          notes,
          isRewritten && quoteMail(mail),
          unknown && `${unknown}我还做不到，这一部分没有改。`,
          '可以回到「触达概览」查看新的计划。',
        ]
          .filter(Boolean)
          .join('\n\n'),
      )
      .applyOutcome({ revision: { mission, changes: plan.changes } });
    return {};
  };
