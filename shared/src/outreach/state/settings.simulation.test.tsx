import { vi } from 'vitest';
import { parkedForms } from '@/agents/state/forms';
import { Toast } from '@/platform/toast';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import { agents } from '../../../../service/agents/seed';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { followFields } from './testing/followed-fields';
import { IDS, KINDS, openSettingsForms, type Kind, type SettingsForms } from './testing/settings-forms';

const service = testService({ as: 'complete', clock: realClock() });

let forms: SettingsForms;
let fields: ReturnType<typeof followFields>;
let requests: ReturnType<typeof failRequests>;
let stopWatching: () => void;
let saves: number;
/** Copies of the assistant that the user knows of. */
let toldCopies: number;
let isCopying: boolean;

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => fields.typed(),
  look: () => JSON.stringify(KINDS.map(forms.editorOf)),
});

/** The button of the notice about a field that another device has changed too. */
const NEWEST = '换成最新的';
const notice = vi.spyOn(Toast, 'show');
/** Looks at the notices and the open forms, as the user does before he acts. */
function look(): void {
  const notices = notice.mock.calls.map(([shown]) => shown);
  notice.mockClear();
  toldCopies += notices.filter(({ text1 }) => text1 === '智能体已复制').length;
  fields.look(notices.some(({ props }) => props?.action?.label === NEWEST));
}

const countCopies = () => service.world.get(agents).filter(({ name }) => name.endsWith(' 副本')).length;

/** Presses the button of the notice. */
function acceptNewest(): Action {
  const { visible, message } = Toast.getState();
  const action = message?.props?.action;
  if (!visible || action?.label !== NEWEST) return false;
  // During a save, what was accepted is rightly an unsaved change afterwards.
  if (KINDS.some(fields.isSaving)) return false;
  // Only an open form tells which of its values were replaced.
  if (KINDS.some((kind) => !forms.valuesOf(kind) && fields.hasPending(kind))) return false;
  return () => {
    action.onPress();
    fields.forgetReplaced();
  };
}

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
    [saves, toldCopies, isCopying] = [0, 0, false];
    visitor.problems.length = 0;
    notice.mockClear();
    const { fetch } = globalThis;
    globalThis.fetch = async (input, init) => {
      const response = await fetch(input, init);
      if (init?.method && init.method !== 'GET') fields.checkRecords();
      return response;
    };
    requests = failRequests((method, url) => method !== 'GET' && url.includes('/agents/'));
    stopWatching = () => {
      requests.stop();
      globalThis.fetch = fetch;
    };
    forms = openSettingsForms(visitor.Watch);
    fields = followFields(service.world, forms);
    await pass(1000);
  },
  find(name, failure): Action {
    look();
    const kind: Kind = name.includes('assistant') ? 'assistant' : 'agent';
    const isOpen = forms.valuesOf(kind) !== undefined;
    const isIdle = !KINDS.some(fields.isSaving) && !isCopying;
    switch (name) {
      case 'opens the assistant':
      case 'opens the agent':
        return !isOpen && (() => forms.open(kind, 0));
      case 'opens another assistant':
      case 'opens another agent':
        return isOpen && (() => forms.open(kind, 1));
      case 'changes the assistant':
      case 'changes the agent':
        return isOpen && (() => fields.type(kind));
      case 'saves the assistant':
      case 'saves the agent':
        return (
          isOpen &&
          !forms.editorOf(kind)?.saving &&
          (() => {
            saves += 1;
            requests.failNext(failure);
            fields.save(kind);
          })
        );
      case 'discards the assistant':
      case 'discards the agent':
        return isOpen && (() => fields.discard(kind));
      case 'returns to the assistant':
        return isOpen && (() => void forms.assistants().refreshAgent());
      case 'copies the assistant':
        return (
          !isCopying &&
          (() => {
            requests.failNext(failure);
            isCopying = true;
            const copying = forms.assistants().copyAgent(IDS.assistant[0]);
            void copying.finally(() => (isCopying = false));
          })
        );
      case 'accepts what is newest':
        return acceptNewest();
      case 'another device changes the assistant':
      case 'another device changes the agent':
        return () => fields.changeElsewhere(kind);
      case 'another device restores the default mails':
        return fields.restoreMailsElsewhere;
      case 'another user takes the device':
        return isIdle && (() => visitor.uses());
      case 'restarts':
        return isIdle && forms.restart;
    }
  },
  async problems() {
    look();
    const copies = countCopies();
    const problems = copies === toldCopies ? [] : [`copies: ${copies} instead of ${toldCopies}`];
    for (const kind of KINDS) {
      // Opening a form reads its record.
      forms.open(kind, 1);
      await pass(3000);
      forms.open(kind, 0);
      await pass(3000);
      fields.checkForm(kind);
    }
    return [...problems, ...fields.problems, ...visitor.problems];
  },
  reached: () => ({ saves, changes: fields.savedCount(), copies: countCopies() }),
  stop() {
    forms.close();
    stopWatching();
  },
});
