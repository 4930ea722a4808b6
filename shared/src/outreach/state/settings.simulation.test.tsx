import type { ReactNode } from 'react';
import { renderHook } from '@testing-library/react';
import { vi } from 'vitest';
import { AgentProvider, useAgentStore, type AgentState } from '@/agents/store';
import { parkedForms } from '@/agents/state/forms';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider } from '@/core/auth';
import { AccountScope } from '@/core/auth/AccountScope';
import { hasEdits } from '@/core/forms/record-form';
import { CreditProvider } from '@/credit/store';
import { NavigationProvider } from '@/navigation/navigation-context';
import { isRecord } from '@/platform/is-record';
import { Toast } from '@/platform/toast';
import { NavigationUIProvider } from '@/routing/navigation-ui';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import { emailStep } from '../../../../service/agents/email-step';
import type { AgentRecord } from '../../../../service/agents/records';
import { notifications } from '../../../../service/agents/schedule';
import { agents } from '../../../../service/agents/seed';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { OutreachProvider, useOutreachStore, type OutreachState } from '../store';

const service = testService({ as: 'complete', clock: realClock() });

/** The edited assistant and agent, each with another one that the user opens in between. */
const IDS = { assistant: [21, 22], agent: [7, 8] } as const;
type Kind = keyof typeof IDS;
const KINDS = ['assistant', 'agent'] as const;
const MAILS = 'prompt_slots.email.email_designer.steps';
const ADDRESS = 'notification.notify_email';
const FIELDS: Record<Kind, readonly string[]> = {
  assistant: [
    'name',
    'prompt_slots.prospect.target_profile_description',
    'prompt_slots.email.signature',
    'prompt_slots.sender.value_props',
    `${MAILS}.0.notes`,
    `${MAILS}.1.notes`,
    `${MAILS}.2.notes`,
    ADDRESS,
  ],
  agent: [
    'name',
    'description',
    'prompt_slots.seller.selling_points',
    'prompt_slots.icp.purchased_products',
    ADDRESS,
  ],
};
/**
 * A request can be on its way for so long, and the next one of the same save waits for its outcome. Neither can know what another
 * device has saved since.
 */
const RACE_MS = 15_000;

interface Field {
  kind: Kind;
  path: string;
  /** Mails are saved as one list. */
  isMail: boolean;
  typed: Set<string>;
  saved: Set<string>;
  /** Typed last, and neither saved nor discarded. */
  pending?: string | undefined;
  /** `pending` when the last save began, until it is saved. */
  submitted?: string | undefined;
  stored: string;
  /** When another device has changed it. */
  changedAt: number;
  /** The user has not seen that change. */
  isUnseen: boolean;
  /**
   * Typed during a save, whose answer may contain another device's value. The form then keeps the user's without a question,
   * since the service may only have tidied up what was saved.
   */
  isTypedWhileSaving: boolean;
  /**
   * Saved, and replaced by another device before the client learnt of it. The form then rightly keeps it as an unsaved change.
   */
  mayReturn?: string;
}

const valueAt = (value: unknown, path: string): unknown =>
  path
    .split('.')
    .reduce<unknown>((inner, name) => (inner as Record<string, unknown> | undefined)?.[name], value);
function withValue(value: unknown, path: string, next: unknown): Record<string, unknown> {
  const [name = '', ...rest] = path.split('.');
  const inner = rest.length ? withValue(valueAt(value, name), rest.join('.'), next) : next;
  if (Array.isArray(value)) return value.with(Number(name), inner) as never;
  return { ...(isRecord(value) ? value : {}), [name]: inner };
}

let view: ReturnType<typeof mount>;
let requests: ReturnType<typeof failRequests>;
let fields: Field[];
let problems: string[];
let reached: { saves: number; changes: number; copies: number };
/** Numbers the typed values, and selects the fields. */
let count: number;
/** Copies that the user knows of, and whether one is being made. */
let copied: { told: number; isRunning: boolean };
let runningSaves: Record<Kind, number>;
let stopWatching: () => void;

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => fields.flatMap(({ typed }) => [...typed]),
  look: () => JSON.stringify([outreach().editor, agentStore().editor]),
});

/** Only the stores that the forms need, which is faster. */
const Stores = ({ children }: { children?: ReactNode }) =>
  [
    AuthProvider,
    ChatProvider,
    AccountScope,
    CreditProvider,
    NavigationUIProvider,
    NavigationProvider,
    AgentProvider,
    OutreachProvider,
  ].reduceRight(
    (content, Provider) => <Provider>{content}</Provider>,
    <>
      <visitor.Watch />
      {children}
    </>,
  );
const mount = () => renderHook(() => [useOutreachStore(), useAgentStore()] as const, { wrapper: Stores });
const outreach = (): OutreachState => view.result.current[0].getState();
const agentStore = (): AgentState => view.result.current[1].getState();

const open = (kind: Kind, index: 0 | 1): void =>
  void (kind === 'assistant'
    ? outreach().loadAgentForEdit(IDS[kind][index])
    : agentStore().editAgent(IDS[kind][index]));
const editorOf = (kind: Kind) => (kind === 'assistant' ? outreach() : agentStore()).editor;
/** Also while another form is open. */
const isSaving = (kind: Kind): boolean => runningSaves[kind] > 0;
const isDirty = (kind: Kind): boolean => hasEdits(editorOf(kind));
/** The values in the form; undefined while the edited record is not open. */
function shown(kind: Kind): Record<string, unknown> | undefined {
  if (kind === 'assistant') {
    const { editor, isLoadingDetail } = outreach();
    if (isLoadingDetail || editor?.recordId !== IDS.assistant[0]) return undefined;
    const { form, scheduleSettings } = editor.values;
    return { ...form, notification: scheduleSettings.notification };
  }
  const { editor } = agentStore();
  if (editor?.recordId !== IDS.agent[0] || !editor.values.schedule) return undefined;
  return { ...editor.values.form, notification: editor.values.schedule.notification };
}

const fieldsOf = (kind: Kind) => fields.filter((field) => field.kind === kind);
const recordOf = (kind: Kind): AgentRecord =>
  service.world.get(agents).find(({ id }) => id === IDS[kind][0])!;
const storedAt = ({ kind, path }: Pick<Field, 'kind' | 'path'>): string =>
  String(
    path === ADDRESS
      ? (service.world.get(notifications)[IDS[kind][0]]?.['notify_email'] ?? null)
      : valueAt(recordOf(kind), path),
  );
/** A value that no other step uses. */
const newValue = ({ path }: Field, by: string): string => {
  count += 1;
  return path === ADDRESS ? `${by}${count}@lanche.example` : `${by}${count}`;
};

function type(field: Field): void {
  const form = shown(field.kind)!;
  const value = newValue(field, 'user');
  field.typed.add(value);
  field.pending = value;
  field.isTypedWhileSaving = isSaving(field.kind);
  const section = field.path.split('.')[0] ?? '';
  const { [section]: changed } = withValue(form, field.path, value);
  if (section === 'notification') {
    const notification = { ...(changed as object), notify_email_enabled: true };
    const schedule = agentStore().editor?.values.schedule;
    if (field.kind === 'assistant') outreach().updateScheduleSettings({ notification });
    else agentStore().updateScheduleForm({ ...schedule, notification } as never);
  } else if (field.kind === 'agent') agentStore().updateForm({ [section]: changed });
  else if (section === 'prompt_slots') outreach().updatePromptSlots(changed as object);
  else outreach().updateForm({ [section]: changed });
}
function changeElsewhere(field: Field): void {
  const value = newValue(field, 'other');
  if (field.path === ADDRESS)
    Object.assign((service.world.get(notifications)[IDS[field.kind][0]] ??= {}), {
      notify_email_enabled: true,
      notify_email: value,
    });
  else Object.assign(recordOf(field.kind), withValue(recordOf(field.kind), field.path, value));
  noteChange((other) => other === field);
}
/** Replaces all mails by new ones, as "恢复默认配置" does. */
function restoreDefaults(): void {
  count += 1;
  const steps = [1, 2, 3].map((number) => ({
    ...emailStep(number, '', 'friendly', ['要点'], []),
    id: `default-${count}-${number}`,
  }));
  Object.assign(recordOf('assistant'), withValue(recordOf('assistant'), MAILS, steps));
  noteChange(({ isMail }) => isMail);
}
function noteChange(isChanged: (field: Field) => boolean): void {
  const isMailChanged = fields.some((field) => field.isMail && isChanged(field));
  for (const field of fields) {
    const stored = storedAt(field);
    if (isChanged(field) && isSaving(field.kind) && field.saved.has(field.stored))
      field.mayReturn = field.stored;
    if (isChanged(field) && stored !== field.stored) Object.assign(field, { stored, isUnseen: true });
    if (isChanged(field) || (field.isMail && isMailChanged)) field.changedAt = Date.now();
  }
}

/** Compares the stored records after each request that changes something. */
function checkChanges(): void {
  for (const field of fields) {
    const now = storedAt(field);
    if (now === field.stored) continue;
    reached.changes += 1;
    const isRace = Date.now() - field.changedAt < RACE_MS;
    const change = `${field.kind}: ${field.path} from ${field.stored} to ${now}`;
    if (!field.typed.has(now)) {
      if (!isRace || !field.isMail) problems.push(`changed an untouched field of the ${change}`);
    } else if (field.saved.has(now) && !isRace) problems.push(`saved again the ${change}`);
    else if (field.isUnseen && !isRace && !field.isTypedWhileSaving)
      problems.push(`replaced without a question the ${change}`);
    // Also true for a change that the save could not know of: the user has typed what is stored now.
    field.isUnseen = false;
    field.stored = now;
    field.saved.add(now);
    if (field.pending === now) field.pending = undefined;
    if (field.submitted === now) field.submitted = undefined;
  }
}
const NEWEST = '换成最新的';
const notice = vi.spyOn(Toast, 'show');
/** Notes which changes of other devices the user sees. */
function look(): void {
  const isAsked = notice.mock.calls.some(([{ props }]) => props?.action?.label === NEWEST);
  copied.told += notice.mock.calls.filter(([{ text1 }]) => text1 === '智能体已复制').length;
  notice.mockClear();
  for (const field of fields) {
    const form = shown(field.kind);
    if (isAsked || (form && String(valueAt(form, field.path)) === field.stored)) field.isUnseen = false;
  }
}
/**
 * Forgets what was typed into a form where another value has taken its place: another device's, or one that was saved after the
 * form was discarded.
 */
function forgetReplaced(kind: Kind): void {
  const form = shown(kind);
  for (const field of fieldsOf(kind)) {
    const hasOther = field.changedAt || field.saved.size;
    if (form && hasOther && valueAt(form, field.path) !== field.pending) field.pending = undefined;
  }
}

const copies = () => service.world.get(agents).filter(({ name }) => name.endsWith(' 副本')).length;

simulate('settings: saves what the user has changed, once, and nothing else', {
  weights: {
    'opens the assistant': 4,
    'opens the agent': 4,
    'changes the assistant': 4,
    'changes the agent': 4,
    'saves the assistant': 4,
    'saves the agent': 4,
    'opens another assistant': 1,
    'opens another agent': 1,
    'discards the assistant': 1,
    'discards the agent': 1,
    'returns to the assistant': 2,
    'copies the assistant': 1,
    'accepts what is newest': 2,
    'another device changes the assistant': 2,
    'another device changes the agent': 2,
    'another device restores the default mails': 1,
    restarts: 1,
    'another user takes the device': 1,
  },
  runs: 20,
  finds: [
    'another device restores the default mails +300 · opens the assistant +300 · another device restores the default mails +50 · another device restores the default mails +300 · changes the assistant +50 · saves the assistant +15000 · changes the assistant +300 · saves the assistant (doneAfter504) +300 · opens another assistant +50 · another device restores the default mails +50 · opens the assistant +300',
    'opens the assistant +15000 · changes the assistant +2000 · saves the assistant (doneAfter504) +2000 · discards the assistant +2000 · changes the assistant +300',
    'copies the assistant (doneAfter504) +2000 · opens the assistant +50 · changes the assistant +2000 · saves the assistant +15000',
    'opens the agent +15000 · changes the agent +50 · opens the assistant +50 · changes the assistant +50 · changes the assistant +15000 · another device changes the assistant +300 · changes the assistant +2000 · another device restores the default mails +15000 · saves the assistant +2000 · changes the assistant +50 · changes the assistant +2000 · saves the assistant +50 · another device changes the assistant +2000 · changes the assistant +15000 · saves the assistant (slow) +50 · another device changes the assistant +300 · another device restores the default mails +300 · changes the assistant +15000 · saves the assistant +15000',
    'opens the assistant +300 · changes the assistant +2000 · another device changes the assistant +50 · another device changes the agent +300 · changes the assistant +300 · another device changes the agent +300 · opens the agent +2000 · changes the agent +50 · saves the assistant (doneAfter504) +2000 · another device changes the assistant +50 · changes the agent +2000 · changes the agent +300 · another device changes the agent +300 · changes the assistant +2000 · another device changes the agent +300 · returns to the assistant +2000 · changes the assistant +300 · changes the agent +2000 · another device changes the agent +300 · changes the agent +300 · another device changes the assistant +15000',
    'another device restores the default mails +2000 · opens the agent +300 · another device changes the assistant +2000 · changes the agent +2000 · another device changes the agent +300 · opens the assistant +50 · changes the agent +15000 · changes the assistant +50 · changes the assistant +2000 · saves the agent (doneAfter504) +300 · another device changes the assistant +300 · changes the agent +50 · another device changes the agent +300',
  ],
  async start() {
    parkedForms.clear();
    service.reset();
    service.signIn('complete');
    count = 0;
    problems = [];
    visitor.problems.length = 0;
    reached = { saves: 0, changes: 0, copies: 0 };
    copied = { told: 0, isRunning: false };
    runningSaves = { assistant: 0, agent: 0 };
    notice.mockClear();
    fields = KINDS.flatMap((kind) =>
      FIELDS[kind].map((path) => ({
        kind,
        path,
        isMail: path.startsWith(MAILS),
        typed: new Set<string>(),
        saved: new Set<string>(),
        stored: storedAt({ kind, path }),
        changedAt: 0,
        isUnseen: false,
        isTypedWhileSaving: false,
      })),
    );
    const { fetch } = globalThis;
    globalThis.fetch = async (input, init) => {
      const response = await fetch(input, init);
      if (init?.method && init.method !== 'GET') checkChanges();
      return response;
    };
    requests = failRequests((method, url) => method !== 'GET' && url.includes('/agents/'));
    stopWatching = () => {
      requests.stop();
      globalThis.fetch = fetch;
    };
    view = mount();
    await pass(1000);
  },
  find(name, failure): Action {
    look();
    const kind: Kind = name.includes('assistant') ? 'assistant' : 'agent';
    const isOpen = shown(kind) !== undefined;
    const field = fieldsOf(kind)[count % FIELDS[kind].length]!;
    switch (name) {
      case 'opens the assistant':
      case 'opens the agent':
        return !isOpen && (() => open(kind, 0));
      case 'opens another assistant':
      case 'opens another agent':
        return isOpen && (() => open(kind, 1));
      case 'changes the assistant':
      case 'changes the agent':
        return isOpen && (() => type(field));
      case 'saves the assistant':
      case 'saves the agent':
        return (
          isOpen &&
          !editorOf(kind)?.saving &&
          (() => {
            reached.saves += 1;
            runningSaves[kind] += 1;
            for (const each of fieldsOf(kind)) each.submitted = each.pending;
            requests.failNext(failure);
            const saving = kind === 'assistant' ? outreach().saveForm() : agentStore().saveForm();
            void saving.finally(() => (runningSaves[kind] -= 1));
          })
        );
      case 'discards the assistant':
      case 'discards the agent':
        return (
          isOpen &&
          (() => {
            // What is being saved stays.
            const isSent = editorOf(kind)?.saving;
            for (const each of fieldsOf(kind)) each.pending = isSent ? each.submitted : undefined;
            if (kind === 'assistant') void outreach().discardEdits();
            else void agentStore().closeForm();
          })
        );
      case 'returns to the assistant':
        return isOpen && (() => void outreach().refreshAgent());
      case 'copies the assistant':
        return (
          !copied.isRunning &&
          (() => {
            requests.failNext(failure);
            copied.isRunning = true;
            void outreach()
              .copyAgent(IDS.assistant[0])
              .finally(() => (copied.isRunning = false));
          })
        );
      case 'accepts what is newest': {
        const { visible, message } = Toast.getState();
        const action = message?.props?.action;
        return (
          visible &&
          // During a save, what was accepted is rightly an unsaved change afterwards.
          !KINDS.some(isSaving) &&
          // Only an open form tells which of its values were replaced.
          KINDS.every((each) => shown(each) || !fieldsOf(each).some(({ pending }) => pending)) &&
          action?.label === NEWEST &&
          (() => {
            action.onPress();
            for (const each of KINDS) forgetReplaced(each);
          })
        );
      }
      case 'another device changes the assistant':
      case 'another device changes the agent':
        return () => changeElsewhere(field);
      case 'another device restores the default mails':
        return restoreDefaults;
      case 'another user takes the device':
        return !KINDS.some(isSaving) && !copied.isRunning && (() => visitor.uses());
      case 'restarts':
        return (
          !KINDS.some(isSaving) &&
          !copied.isRunning &&
          (async () => {
            window.dispatchEvent(new Event('pagehide'));
            view.unmount();
            Toast.hide();
            // Until the old page has stopped writing.
            await vi.advanceTimersByTimeAsync(500);
            parkedForms.clear();
            view = mount();
          })
        );
    }
  },
  async problems() {
    look();
    reached.copies = copies();
    if (reached.copies !== copied.told) problems.push(`copies: ${reached.copies} instead of ${copied.told}`);
    for (const kind of KINDS) {
      // Opening a form reads its record.
      open(kind, 1);
      await pass(3000);
      open(kind, 0);
      await pass(3000);
      const form = shown(kind);
      for (const field of fieldsOf(kind)) {
        const value = String(valueAt(form, field.path));
        const expected = field.pending ?? field.stored;
        if (value !== expected && value !== field.mayReturn)
          problems.push(`the form of the ${kind} is wrong: ${field.path} is ${value}, not ${expected}`);
      }
      if (isDirty(kind) && !fieldsOf(kind).some(({ pending, mayReturn }) => pending ?? mayReturn))
        problems.push(`the ${kind} has unsaved changes: though there are none`);
    }
    const mails = valueAt(recordOf('assistant'), MAILS) as unknown[];
    if (mails.length !== 3) problems.push(`mails were added: ${mails.length} instead of 3`);
    return [...problems, ...visitor.problems];
  },
  reached: () => reached,
  stop() {
    view.unmount();
    stopWatching();
  },
});
