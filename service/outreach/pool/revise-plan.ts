import { patternOf } from '../../edit-requests/patterns';
import { nameMailOf } from '@/outreach/workbench/model/step-facts';
import type { AnswerScript, ScriptInput } from '../../chat/scripts/script';
import { DAY, type World } from '../../core';
import { clausesOf, countOf, positionOf, replacementIn } from '../../edit-requests/read-request';
import type { Trade } from '../../trade/example';
import type { PlanChange, PlanRevision, PoolMember, StoredStep } from '../records';
import { editMailBy } from '../texts/edit-mail';
import type { EditContext, MailDraft } from '../texts/mail-edit';
import { UNWANTED } from '../texts/find-sentences';
import { CANCELLED, MAILS, numbersNamedIn, OTHERS } from '../texts/mails-named';
import { quoteMail } from '../texts/quoted-mail';
import { agentOfMember, members, poolOf } from './members';
import { senderOf } from './sender';
import { isOpen } from './status';

/** Failed mails can be rewritten before the user sends them again. */
const isRewritable = (step: StoredStep) => isOpen(step) || step.status === 'FAILED';
const findMember = (world: World, mission: string) =>
  world.get(members).find(({ id }) => mission === `mission ${id}`);

/** Only words that the user has approved are sent, so an approved mail awaits approval again. */
function rewrite(step: StoredStep, { mail, request }: Extract<PlanChange, { kind: 'write' }>): void {
  Object.assign(step, mail, { rationale: `按你的要求改写：${request.slice(0, 60)}` });
  if (isOpen(step) && step.is_approved && !step.is_released)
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

/** "给 Anna Weber、Jan Albers 的第 1、2 封邮件". */
function describe(steps: readonly StoredStep[]): string {
  const people = new Set(steps.map(({ contact_name, contact_email }) => contact_name || contact_email));
  const numbers = new Set(steps.map(({ sequence_no }) => sequence_no));
  return `给 ${[...people].join('、')} 的第 ${[...numbers].join('、')} 封邮件`;
}

const PRESET = patternOf('preset');
/** The mail from which the user has started this request, or an earlier one that this continues. */
function findSelected({ plan }: PoolMember, { text, wishes = '', lastMails }: ScriptInput) {
  const [preset] = PRESET.exec(text) ?? [];
  const isSelected = (step: StoredStep) =>
    [`「${step.subject}」`, ` · ${nameMailOf(step)}」`].some((name) => (preset ?? wishes).includes(name)) &&
    (preset || step.subject === lastMails[0]?.subject);
  const selected = plan?.steps.filter(isSelected) ?? [];
  return selected.find(isRewritable) ?? selected[0];
}
/** The mails that a request can change: open ones, and a failed one that is selected. */
function editableSteps(member: PoolMember, input: ScriptInput): StoredStep[] {
  const selected = findSelected(member, input);
  const steps = member.left ? [] : (member.plan?.steps ?? []);
  return steps.filter((step) => isOpen(step) || (step === selected && isRewritable(step)));
}
const ALL_MAILS = /(?<![第前])[每各两三几]一?封|(?:所有|全部)的?邮件|署名|落款|签名|^公司名/;
const TONE = patternOf('tone');
const MOVED = patternOf('postponed');
const PERSONAL = patternOf('personal');

interface Part {
  clause: string;
  steps: StoredStep[];
  /** No other mails are changed instead. */
  namesMails: boolean;
  isCancelled: boolean;
}
/**
 * The parts of a request, each with its mails: those that it or an earlier part names, else the selected one, else the next one to
 * each person.
 */
function readParts(text: string, open: StoredStep[], selected?: StoredStep, lastSubject?: string): Part[] {
  const contacts = [...new Set(open.map(({ contact_id }) => contact_id))];
  const mailsTo = (words: string) => {
    const names: readonly string[] = words.match(/\p{sc=Latin}+/gu) ?? [];
    const position = positionOf(words, '个(?:联系)?人');
    return open.filter(
      ({ contact_id, contact_name: name }) =>
        contacts.indexOf(contact_id) === position ||
        (name && (words.includes(name) || names.includes(name.split(' ')[0]!))),
    );
  };
  const [preset = ''] = PRESET.exec(text) ?? [];
  let people = mailsTo(preset).length ? mailsTo(preset) : open;
  const next = people.find(({ subject }) => subject === lastSubject) ?? people[0]!;
  let numbers: number[] | undefined;
  return clausesOf(text.slice(preset.length).replaceAll(/(?<=[封句段])[，,](?!第)/g, '')).map((request) => {
    const named = mailsTo(request);
    if (named.length) people = named;
    const all = people.map(({ sequence_no }) => sequence_no);
    numbers = numbersNamedIn(request, all) ?? numbers;
    const clause = request.replaceAll(MAILS, '').trim();
    const withoutNames = named.length ? clause.replace(/给?[\p{sc=Latin} ]+的?/u, '') : clause;
    // "删掉" alone may mean a sentence.
    const isCancelled = /少发/.test(clause) || (withoutNames !== request && CANCELLED.test(withoutNames));
    const isGeneral =
      MOVED.test(clause) ||
      (isCancelled && named.length > 0) ||
      UNWANTED.test(clause) ||
      (!lastSubject && TONE.test(clause));
    const isForAll = !numbers && isGeneral;
    const some = numbers ?? [next.sequence_no];
    const isMeant = (number: number) =>
      isForAll || ALL_MAILS.test(request) || some.includes(number) !== OTHERS.test(request);
    const isForSelected =
      selected !== undefined &&
      !numbers &&
      (!named.length || named.includes(selected)) &&
      ![ALL_MAILS, OTHERS].some((words) => words.test(request));
    const steps = isForSelected
      ? open.filter((step) => step === selected)
      : people.filter(({ sequence_no }) => isMeant(sequence_no));
    return {
      clause,
      steps: PERSONAL.test(clause) ? steps.slice(0, 1) : steps,
      namesMails: !!numbers || isForSelected,
      isCancelled,
    };
  });
}

interface Result {
  note: string;
  steps: StoredStep[];
  untranslated?: string[];
  change?: { kind: 'drop' } | { kind: 'move'; days: number };
}
/** Cancels or moves mails. Undefined if the request asks for something else. */
function reschedule({ clause, steps, isCancelled }: Part, open: readonly StoredStep[]): Result[] | undefined {
  const [moved, isLater] = MOVED.exec(clause) ?? [];
  const planned = steps.filter(isOpen);
  if (!(isCancelled || moved ? planned : steps).length)
    return [{ note: `“${clause}”没有做，因为那封邮件不在待发送的邮件里`, steps: [] }];
  if (isCancelled) return [{ note: '取消', steps: planned, change: { kind: 'drop' } }];
  if (!moved) return undefined;
  const days = countOf(clause, '天') ?? (countOf(clause, '周|个星期|星期') ?? 1 / 7) * 7;
  // Later mails to the same person keep their distance.
  const later = open.filter((one) =>
    planned.some((step) => one.contact_id === step.contact_id && one.sequence_no >= step.sequence_no),
  );
  const change = { kind: 'move', days: isLater ? days : -days } as const;
  return [{ note: `${isLater ? '推迟' : '提前'} ${days} 天`, steps: later, change }];
}

/** Rewrites mails. If a part of them is to be changed that they don't have, rewrites the other mails that have it. */
function rewriteMails(
  { clause, steps, namesMails }: Part,
  mails: Map<StoredStep, MailDraft>,
  context: EditContext,
): Result[] {
  const edit = (some: readonly StoredStep[]) =>
    some.flatMap((step) => {
      const old = mails.get(step);
      return old ? { step, old, ...editMailBy(old, [clause], context) } : [];
    });
  let edits = edit(steps);
  // Wrong words are wrong in every mail.
  const isEverywhere = !namesMails && replacementIn(clause)?.isLiteral;
  const needsWords = !namesMails && /删|去掉|别|不|[改换写]成/.test(clause);
  if (isEverywhere || (needsWords && edits.every(({ old, mail }) => old === mail))) {
    const others = edit([...mails.keys()]).filter(({ old, mail }) => old !== mail);
    if (others.length) edits = others;
  }
  const changed = edits.filter(({ old, mail }) => old !== mail);
  return (changed.length ? changed : edits).flatMap(({ step, mail, notes, untranslated }) => {
    mails.set(step, mail);
    return notes.map((note) => ({ note, steps: [step], untranslated }));
  });
}

const ABILITIES =
  '我能做的修改有：改短、更客气或更随意、换个说法、只问一个问题；加上你写的英文句子，或企业档案里的产品、起订量、交期、认证、付款方式等；删掉第几段、第几句或某一点；把“旧的”改成“新的”，包括主题、称呼、署名和数字；推迟或提前几天，取消第几封。';

/** The changes to a company's mails that a text asks for, and what to say about them. */
function readChanges(member: PoolMember, input: ScriptInput, trade: Trade) {
  const { text, wishes, lastMails, translate = String } = input;
  const open = editableSteps(member, input);
  const mails = new Map<StoredStep, MailDraft>(open.map((step) => [step, step]));
  const changes: PlanChange[] = [];
  const notes = new Map<string, StoredStep[]>();
  const unknown = new Set<string>();
  const parts = readParts(text, open, findSelected(member, input), lastMails[0]?.subject);
  for (const part of parts) {
    const about = parts.filter(({ steps }) => steps.some((step) => part.steps.includes(step)));
    const context = { trade, wishes: [wishes, ...about.map(({ clause }) => clause)].join('\n'), translate };
    for (const { note, steps, change, untranslated = [] } of reschedule(part, [...mails.keys()]) ??
      rewriteMails(part, mails, context)) {
      notes.set(note, [...(notes.get(note) ?? []), ...steps]);
      for (const clause of untranslated) unknown.add(clause);
      if (change) changes.push({ ...change, step_keys: steps.map(({ step_key }) => step_key) });
      if (change?.kind === 'drop') for (const step of steps) mails.delete(step);
    }
  }
  const request = text.replace(PRESET, '');
  const rewritten = [...mails].filter(([step, mail]) => mail !== step);
  for (const [{ step_key, is_approved: was_approved }, mail] of rewritten)
    changes.push({ kind: 'write', step_keys: [step_key], mail, request, was_approved });
  // The mails to other people differ only in their greeting.
  const quotes = rewritten
    .filter(([{ contact_id }]) => contact_id === rewritten[0]?.[0].contact_id)
    .map(([step, mail]) => `${describe([step])}现在是这样：\n\n${quoteMail(mail)}`);
  const list = Array.from(notes, ([note, steps]) => `- ${steps.length ? `${describe(steps)}：` : ''}${note}`);
  return { changes, list: list.join('\n'), quotes, untranslated: [...unknown] };
}

/** The changes to all planned mails of a user that a request in another chat asks for. */
export const revisionsFor = (world: World, input: ScriptInput): PlanRevision[] =>
  world
    .get(members)
    .filter((one) => agentOfMember(world, one)?.user_id === input.user_id && editableSteps(one, input).length)
    .map((one) => ({ mission: `mission ${one.id}`, changes: readChanges(one, input, input.trade).changes }));

const COMPANIES = patternOf('companies');

/** The script of the chat about one company's plan. The plan changes once the answer has announced it. */
export const revisionScript =
  (world: World, mission: string): AnswerScript =>
  (reply, input) => {
    const member = findMember(world, mission);
    const agent = member && agentOfMember(world, member);
    const [companies, isForOthers] = COMPANIES.exec(input.text) ?? [];
    const text = input.text.replace(COMPANIES, '');
    // The last mail was one to this company.
    const context = { ...input, text, lastMails: companies ? [] : input.lastMails };
    const others = agent && companies ? poolOf(world, agent.id).filter((one) => one !== member) : [];
    const plans = [...(isForOthers ? [] : [member]), ...others].flatMap((one) =>
      one && editableSteps(one, context).length ? one : [],
    );
    const open = plans.flatMap(({ plan }) => plan?.steps.filter(isOpen) ?? []);
    reply.step('查看当前触达计划', [`还有 ${open.length} 封邮件待发送`]);
    if (!plans.length || !agent) {
      reply.endSteps().say('没有待发送的邮件，计划不需要调整。');
      return {};
    }
    const trade = { ...input.trade, sender: senderOf(agent, input.trade) };
    const results = plans.map((one) => {
      const { changes, ...shown } = readChanges(one, context, trade);
      return { ...shown, revision: { mission: `mission ${one.id}`, changes } };
    });
    const changed = results.filter(({ revision }) => revision.changes.length);
    const [{ list, quotes } = results[0]!] = changed;
    const { untranslated } = results[0]!;
    if (!changed.length) {
      reply.endSteps().say(`计划没有改动。\n\n${list}\n\n${ABILITIES}`);
      return { untranslated };
    }
    const scope = companies
      ? `一共改了 ${changed.length} 家公司的计划，上面是其中一家。`
      : '这次只改了这一家公司。其他公司也要改，就在要求前面加上“其他公司也”。';
    reply
      .step('调整触达计划')
      .endSteps()
      .say(['计划这样调整：', list, ...quotes, `${scope}可以回到「触达概览」查看新的计划。`].join('\n\n'))
      .applyOutcome({ revisions: changed.map(({ revision }) => revision) });
    return { untranslated };
  };
