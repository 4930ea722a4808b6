import { nameMailOf } from '@/outreach/workbench/model/step-facts';
import type { AnswerScript } from '../../chat/work/script';
import { DAY, type World } from '../../core';
import type { PlanChange, PlanRevision, PoolMember, StoredStep } from '../records';
import { editMail, EXAMPLES, leftOut } from '../texts/edit-mail';
import { quoteMail } from '../texts/mail-parts';
import { members } from './members';
import { isOpen } from './status';

/** Failed mails can be rewritten before the user sends them again. */
const isRewritable = (step: StoredStep) => isOpen(step) || step.status === 'FAILED';
const findMember = (world: World, mission: string) =>
  world.get(members).find(({ id }) => mission === `mission ${id}`);

/** Only words that the user has approved are sent, so an approved mail awaits approval again once it is rewritten. */
const losesApproval = (step: StoredStep) => isOpen(step) && step.is_approved && !step.is_released;
function rewrite(step: StoredStep, { mail, request }: Extract<PlanChange, { kind: 'write' }>): void {
  Object.assign(step, mail, { rationale: `按你的要求改写：${request.slice(0, 60)}` });
  if (losesApproval(step))
    Object.assign(step, { status: 'AWAITING_APPROVAL', is_approved: false, send_now_since: null });
}

/** Carries out the changes that an answer has announced, except in mails that were approved meanwhile. */
export function revisePlan(world: World, { mission, changes }: PlanRevision): void {
  const member = findMember(world, mission);
  if (!member?.plan || member.left) return;
  for (const change of changes) {
    const canChange = change.kind === 'write' ? isRewritable : isOpen;
    const steps = member.plan.steps.filter(({ step_key }) => change.step_keys.includes(step_key));
    for (const step of steps.filter(canChange))
      if (change.kind === 'move') {
        const due = Date.parse(step.scheduled_at) + change.days * DAY;
        step.scheduled_at = new Date(Math.max(due, world.clock.now())).toISOString();
      } else if (change.kind === 'drop') step.status = 'CANCELLED';
      else if (change.was_approved || !step.is_approved) rewrite(step, change);
  }
  member.plan.updated_at = world.time();
}

/** The client starts a request with this when the user has pressed 编辑 on a mail. He may have removed the colon. */
const PRESET = /^帮我修改这条触达动作的文案：「(.+?第 \d+ 封.*?)」：?\s*/;
/** Buttons for one mail and for the whole plan start a request on a new line. */
const NEXT_REQUEST = /\n(?=帮我(?:修改这条触达动作的文案|对该公司的触达计划进行以下修改)：)/;

/** The mails that a request means: the one whose 编辑 was pressed, those with the number that it names, else the next one. */
function mailsMeant({ plan, left }: PoolMember, text: string): StoredStep[] {
  const steps = left ? [] : (plan?.steps ?? []);
  const [, preset] = PRESET.exec(text) ?? [];
  if (preset) return steps.filter((step) => isRewritable(step) && preset.endsWith(nameMailOf(step)));
  const [, number] = /第\s*(\d)\s*封/.exec(text) ?? [];
  const open = steps.filter(isOpen);
  if (/都|全部|所有/.test(text)) return open;
  return number ? open.filter(({ sequence_no }) => sequence_no === Number(number)) : open.slice(0, 1);
}

const keysOf = (steps: readonly StoredStep[]) => steps.map(({ step_key }) => step_key);
/** The changes to a company's mails that a text asks for, and what to say about them. */
function readChanges(member: PoolMember, text: string): { changes: PlanChange[]; said: string[] } {
  const steps = mailsMeant(member, text);
  const open = member.plan?.steps.filter(isOpen) ?? [];
  const request = text.replace(PRESET, '');
  const [, direction, days = ''] = /(推迟|提前)\s*(\d+)\s*天/.exec(request) ?? [];
  if (direction)
    return {
      changes: [
        { kind: 'move', step_keys: keysOf(open), days: Number(days) * (direction === '推迟' ? 1 : -1) },
      ],
      said: [`待发送的 ${open.length} 封邮件都${direction} ${days} 天。`],
    };
  if (/取消|不发/.test(request))
    return {
      changes: steps.length ? [{ kind: 'drop', step_keys: keysOf(steps) }] : [],
      said: steps.map((step) => `取消给 ${nameMailOf(step)}。`),
    };
  const edited = steps.flatMap((step) => {
    const mail = editMail(step, request);
    return mail ? { step, mail: { subject: mail.subject, full_text: mail.full_text } } : [];
  });
  return {
    changes: edited.map(({ step, mail }) => ({
      kind: 'write',
      step_keys: [step.step_key],
      mail,
      request,
      was_approved: step.is_approved,
    })),
    said: [
      ...edited.map(({ step, mail }) => `给 ${nameMailOf(step)}，现在是这样：\n\n${quoteMail(mail)}`),
      ...(edited.some(({ step }) => losesApproval(step))
        ? ['你批准过的邮件改了文字，要重新批准才会发送。']
        : []),
      ...leftOut(request),
    ],
  };
}

const ABILITIES = `计划没有改动。这里是本地演示，只会这几种修改：

${['都推迟 3 天', '取消第 3 封', ...EXAMPLES].map((example) => `- ${example}`).join('\n')}

其他修改请在触达工作台展开那封邮件，直接改文字。`;

/** The script of the chat about one company's plan. The plan changes once the answer has announced it. */
export const revisionScript =
  (world: World, mission: string): AnswerScript =>
  (reply, { text }) => {
    const member = findMember(world, mission);
    const open = member?.plan?.steps.filter(isOpen) ?? [];
    reply.step('查看当前触达计划', [`还有 ${open.length} 封邮件待发送`]).endSteps();
    // A message can hold several requests. Each continues from the texts of those before it.
    const draft = structuredClone(member);
    const results = text.split(NEXT_REQUEST).flatMap((request) => {
      if (!draft) return [];
      const result = readChanges(draft, request);
      for (const change of result.changes)
        if (change.kind === 'write')
          Object.assign(
            draft.plan!.steps.find(({ step_key }) => change.step_keys.includes(step_key))!,
            change.mail,
          );
      return result;
    });
    const changes = results.flatMap((result) => result.changes);
    const said = results.flatMap((result) => result.said);
    if (changes.length)
      reply
        .say([...said, '可以回到「触达概览」查看新的计划。'].join('\n\n'))
        .applyOutcome({ revisions: [{ mission, changes }] });
    else reply.say(ABILITIES);
    return {};
  };
