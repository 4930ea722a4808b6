import { renderHook } from '@testing-library/react';
import { useAgentStore, type AgentState } from '@/agents/store';
import { agentCreateSessionStore } from '@/agents/state/parked';
import { unsavedEdits } from '@/agents/state/edits';
import { isRecord } from '@/platform/is-record';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import { emailStep } from '../../../../service/agents/email-step';
import type { AgentRecord } from '../../../../service/agents/records';
import { notifications } from '../../../../service/agents/schedule';
import { agents } from '../../../../service/agents/seed';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { useOutreachStore, type OutreachState } from '../store';
import { isFormDirty } from './edits';

const service = testService({ as: 'complete', clock: realClock() });

/** The assistant and the agent that are edited, each with another one that the user opens meanwhile. */
const IDS = { assistant: [21, 22], agent: [7, 8] } as const;
type Kind = keyof typeof IDS;
const MAILS = ['prompt_slots', 'email', 'email_designer', 'steps'];
const FIELDS: Record<Kind, readonly string[][]> = {
  assistant: [
    ['name'],
    ['description'],
    ['prompt_slots', 'prospect', 'target_profile_description'],
    ['prompt_slots', 'email', 'signature'],
    ['prompt_slots', 'sender', 'value_props'],
    ...['0', '1', '2'].map((index) => [...MAILS, index, 'notes']),
    ['notification', 'notify_email'],
  ],
  agent: [
    ['name'],
    ['description'],
    ['prompt_slots', 'seller', 'selling_points'],
    ['prompt_slots', 'icp', 'purchased_products'],
    ['notification', 'notify_email'],
  ],
};

type Path = readonly string[];
const valueAt = (value: unknown, [name, ...rest]: Path): unknown =>
  name === undefined ? value : valueAt((value as Record<string, unknown> | undefined)?.[name], rest);
/** Returns `value` with another value at the path. */
const withValue = (value: unknown, [name, ...rest]: Path, next: unknown): unknown => {
  if (name === undefined) return next;
  const inner = withValue((value as Record<string, unknown> | undefined)?.[name], rest, next);
  return Array.isArray(value)
    ? value.with(Number(name), inner)
    : { ...(isRecord(value) ? value : {}), [name]: inner };
};

/** What is known about one field of the edited record. */
interface Field {
  kind: Kind;
  path: Path;
  name: string;
  /** Typed and neither saved nor discarded. */
  pending?: string | undefined;
  typed: Set<string>;
  saved: Set<string>;
  /** The stored value, as far as the user or another device has caused it. */
  stored: unknown;
  /** Another device has changed the field, and the user has not seen that. */
  isUnseen: boolean;
}

let view: ReturnType<typeof mount>;
const outreach = (): OutreachState => view.result.current[0].getState();
const agentStore = (): AgentState => view.result.current[1].getState();
let fields: Field[];
let problems: string[];
let count: number;
let reached: { savings: number; changes: number };
let requests: ReturnType<typeof failRequests>;
let stopWatching: () => void;

const recordOf = (kind: Kind): AgentRecord =>
  service.world.get(agents).find(({ id }) => id === IDS[kind][0])!;
const storedAt = ({ kind, path }: Pick<Field, 'kind' | 'path'>) =>
  path[0] === 'notification'
    ? (service.world.get(notifications)[IDS[kind][0]]?.['notify_email'] ?? null)
    : valueAt(recordOf(kind), path);

/** The values in the open form; undefined if the edited record is not open. */
function shown(kind: Kind): Record<string, unknown> | undefined {
  if (kind === 'assistant') {
    const { editor, isLoadingDetail } = outreach();
    if (isLoadingDetail || editor?.editingAgentId !== IDS.assistant[0]) return undefined;
    return { ...editor.form, notification: editor.scheduleSettings.notification };
  }
  const { editor } = agentStore();
  if (editor?.editingAgentId !== IDS.agent[0]) return undefined;
  return {
    ...editor.createForm,
    notification: editor.schedule.state === 'ready' ? editor.schedule.value.notification : undefined,
  };
}

function type(field: Field): Action {
  const form = shown(field.kind);
  if (!form || (field.path[0] === 'notification' && !form['notification'])) return undefined;
  return () => {
    count += 1;
    const value = field.path[0] === 'notification' ? `a${count}@x.example` : `输入${count}`;
    field.typed.add(value);
    field.pending = value;
    const [section = '', ...rest] = field.path;
    const change = { [section]: withValue(form[section], rest, value) };
    if (section === 'notification') {
      const notification = { ...(change[section] as object), notify_email_enabled: true };
      const { editor } = agentStore();
      if (field.kind === 'assistant') outreach().updateScheduleSettings({ notification });
      else if (editor?.schedule.state === 'ready')
        agentStore().updateScheduleForm({ ...editor.schedule.value, notification } as never);
    } else if (field.kind === 'agent') agentStore().updateCreateForm(change);
    else if (section === 'prompt_slots') outreach().updatePromptSlots(change[section] as object);
    else outreach().updateForm(change);
  };
}

/** Compares the stored records after each request of the client. */
function checkWrites(): void {
  for (const field of fields) {
    const now = storedAt(field);
    if (now === field.stored) continue;
    const before = field.stored;
    field.stored = now;
    const value = String(now);
    reached.changes += 1;
    if (!field.typed.has(value))
      problems.push(`untouched ${field.kind}: ${field.name} changed from ${before} to ${value}`);
    else if (field.saved.has(value))
      problems.push(`taken back ${field.kind}: ${field.name} changed from ${before} to ${value} again`);
    else if (field.isUnseen)
      problems.push(
        `overwritten ${field.kind}: ${field.name} changed from ${before} to ${value} without a question`,
      );
    field.saved.add(value);
    if (field.pending === value) field.pending = undefined;
  }
}
/** Notes which changes of other devices the user has seen. */
function look(): void {
  const { visible, message } = Toast.getState();
  const isAsked = visible && message?.props?.action?.label === '换成最新的';
  for (const field of fields) {
    const form = shown(field.kind);
    if (isAsked || (form && valueAt(form, field.path) === field.stored)) field.isUnseen = false;
  }
}

const changeElsewhere =
  (field: Field): Action =>
  () => {
    count += 1;
    const value = field.path[0] === 'notification' ? `b${count}@x.example` : `别处${count}`;
    const [section = '', ...rest] = field.path;
    if (section === 'notification')
      Object.assign((service.world.get(notifications)[IDS[field.kind][0]] ??= {}), {
        notify_email_enabled: true,
        notify_email: value,
      });
    else Object.assign(recordOf(field.kind), withValue(recordOf(field.kind), field.path, value));
    void rest;
    field.stored = storedAt(field);
    field.isUnseen = true;
  };
/** Replaces all mails by new ones. */
const restoreDefaults: Action = () => {
  count += 1;
  const steps = [1, 2, 3].map((number) => ({
    ...emailStep(number, '', 'friendly', ['要点'], []),
    id: `new-${count}-${number}`,
  }));
  Object.assign(recordOf('assistant'), withValue(recordOf('assistant'), MAILS, steps));
  for (const field of fields) field.stored = storedAt(field);
};

const pick = <Item,>(items: readonly Item[]): Item => items[count % items.length] as Item;
const fieldsOf = (kind: Kind) => fields.filter((field) => field.kind === kind);

const mount = () =>
  renderHook(() => [useOutreachStore(), useAgentStore()] as const, { wrapper: ClientStores });
const open = async (kind: Kind, index: 0 | 1) =>
  kind === 'assistant'
    ? outreach().loadAgentForEdit(IDS[kind][index])
    : agentStore().editAgent(IDS[kind][index]);

const discardAll = (kind: Kind) => {
  for (const field of fieldsOf(kind)) field.pending = undefined;
};

simulate('saves what the user has changed, and nothing else', {
  weights: {
    'opens the assistant': 4,
    'types for the assistant': 4,
    'saves the assistant': 4,
    'opens another assistant': 1,
    'discards the assistant': 1,
    'refreshes the assistant': 2,
    'another device changes the assistant': 2,
    'another device restores the defaults': 1,
    'opens the agent': 4,
    'types for the agent': 4,
    'saves the agent': 4,
    'opens another agent': 1,
    'discards the agent': 1,
    'another device changes the agent': 2,
    'takes the newest': 1,
    restarts: 1,
  },
  runs: 40,
  async start() {
    localStorage.clear();
    sessionStorage.clear();
    agentCreateSessionStore.setState({ drafts: [] });
    service.reset();
    service.signIn('complete');
    Toast.hide();
    count = 0;
    problems = [];
    reached = { savings: 0, changes: 0 };
    fields = (['assistant', 'agent'] as const).flatMap((kind) =>
      FIELDS[kind].map((path) => ({
        kind,
        path,
        name: path.join('.'),
        typed: new Set<string>(),
        saved: new Set<string>(),
        stored: storedAt({ kind, path }),
        isUnseen: false,
      })),
    );
    const { fetch } = globalThis;
    globalThis.fetch = async (input, init) => {
      const response = await fetch(input, init);
      if (init?.method && init.method !== 'GET') checkWrites();
      return response;
    };
    requests = failRequests((method, url) => method === 'PUT' && url.includes('/agents/'));
    stopWatching = () => {
      requests.stop();
      globalThis.fetch = fetch;
    };
    view = mount();
    await pass(1000);
  },
  find(name, failure) {
    look();
    const kind: Kind = name.includes('assistant') ? 'assistant' : 'agent';
    switch (name) {
      case 'opens the assistant':
      case 'opens the agent':
        return !shown(kind) && (() => void open(kind, 0));
      case 'opens another assistant':
      case 'opens another agent':
        return shown(kind) && (() => void open(kind, 1));
      case 'types for the assistant':
      case 'types for the agent':
        return type(pick(fieldsOf(kind)));
      case 'saves the assistant':
      case 'saves the agent':
        return (
          shown(kind) &&
          (() => {
            requests.choose(failure);
            reached.savings += 1;
            void (kind === 'assistant' ? outreach().saveForm() : agentStore().updateAgent());
          })
        );
      case 'discards the assistant':
        return (
          shown(kind) &&
          (() => {
            discardAll(kind);
            outreach().resetFormToSnapshot();
          })
        );
      case 'discards the agent':
        return (
          shown(kind) &&
          (() => {
            discardAll(kind);
            void agentStore().closeCreateModal();
          })
        );
      case 'refreshes the assistant':
        return shown(kind) && (() => void outreach().refreshAgent());
      case 'another device changes the assistant':
      case 'another device changes the agent':
        return changeElsewhere(pick(fieldsOf(kind)));
      case 'another device restores the defaults':
        return restoreDefaults;
      case 'takes the newest': {
        const { visible, message } = Toast.getState();
        const action = visible && message?.props?.action;
        return (
          action &&
          action.label === '换成最新的' &&
          (() => {
            action.onPress();
            for (const field of fields) {
              const form = shown(field.kind);
              if (form && valueAt(form, field.path) === field.stored) field.pending = undefined;
            }
          })
        );
      }
      case 'restarts':
        return (
          !outreach().isSaving &&
          !agentStore().editor?.isSaving &&
          (async () => {
            window.dispatchEvent(new Event('pagehide'));
            view.unmount();
            agentCreateSessionStore.setState({ drafts: [] });
            view = mount();
          })
        );
    }
  },
  async problems() {
    for (const kind of ['assistant', 'agent'] as const) {
      // An open form is read again when it is opened.
      void open(kind, 1);
      await pass(3000);
      void open(kind, 0);
      await pass(3000);
      const form = shown(kind);
      if (!form) return [...problems, `not open: ${kind}`];
      for (const field of fieldsOf(kind)) {
        const value = valueAt(form, field.path);
        const expected = field.pending ?? storedAt(field);
        if (value !== expected)
          problems.push(
            `${field.pending ? 'lost' : 'outdated'} ${kind}: ${field.name} shows ${value} instead of ${expected}`,
          );
      }
      const editor = agentStore().editor;
      const isDirty =
        kind === 'assistant' ? isFormDirty(outreach().editor) : !!editor && !!unsavedEdits(editor);
      if (isDirty && !fieldsOf(kind).some(({ pending }) => pending))
        problems.push(`unsaved ${kind}: ${JSON.stringify(editor && unsavedEdits(editor))}`);
      const mails = valueAt(recordOf('assistant'), MAILS) as unknown[];
      if (mails.length !== 3) problems.push(`mails: ${mails.length}`);
    }
    return problems;
  },
  reached: () => reached,
  stop() {
    view.unmount();
    stopWatching();
  },
});
