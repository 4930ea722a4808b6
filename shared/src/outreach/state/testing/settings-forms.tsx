import { renderHook } from '@testing-library/react';
import type { ComponentType, ReactNode } from 'react';
import { vi } from 'vitest';
import { parkedForms } from '@/agents/state/forms';
import type { RunNotification } from '@/agents/model/schedule';
import { AgentProvider, useAgentStore } from '@/agents/store';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider } from '@/core/auth';
import { AccountScope } from '@/core/auth/AccountScope';
import { CreditProvider } from '@/credit/store';
import { NavigationProvider } from '@/navigation/navigation-context';
import { Toast } from '@/platform/toast';
import { NavigationUIProvider } from '@/routing/navigation-ui';
import { OutreachProvider, useOutreachStore } from '../../store';
import { withValueAt } from './value-at';

/** The edited assistant and agent, each with another one that the user opens in between. */
export const IDS = { assistant: [21, 22], agent: [7, 8] } as const;
export type Kind = keyof typeof IDS;
export const KINDS = ['assistant', 'agent'] as const;

export type SettingsForms = ReturnType<typeof openSettingsForms>;

/** Only the stores that the forms need, which is faster. */
const Stores = ({ children }: { children: ReactNode }) => (
  <AuthProvider>
    <ChatProvider>
      <AccountScope>
        <CreditProvider>
          <NavigationUIProvider>
            <NavigationProvider>
              <AgentProvider>
                <OutreachProvider>{children}</OutreachProvider>
              </AgentProvider>
            </NavigationProvider>
          </NavigationUIProvider>
        </CreditProvider>
      </AccountScope>
    </ChatProvider>
  </AuthProvider>
);

const mountStores = (Watch: ComponentType) =>
  renderHook(() => [useOutreachStore(), useAgentStore()] as const, {
    wrapper: ({ children }) => (
      <Stores>
        <Watch />
        {children}
      </Stores>
    ),
  });

/**
 * Opens a client with the forms of assistants and agents, without markup.
 * @param Watch the component of `anotherUser` (`testing/simulation/another-user`), through which the simulator signs the user out
 */
export function openSettingsForms(Watch: ComponentType) {
  let view = mountStores(Watch);
  const assistants = () => view.result.current[0].getState();
  const agents = () => view.result.current[1].getState();
  const editorOf = (kind: Kind) => (kind === 'assistant' ? assistants() : agents()).editor;

  /** The values in the form; undefined while the edited record is not open. */
  function valuesOf(kind: Kind): Record<string, unknown> | undefined {
    if (kind === 'assistant') {
      const { editor, isLoadingDetail } = assistants();
      if (isLoadingDetail || editor?.recordId !== IDS.assistant[0]) return undefined;
      const { form, scheduleSettings } = editor.values;
      return { ...form, notification: scheduleSettings.notification };
    }
    const { editor } = agents();
    if (editor?.recordId !== IDS.agent[0] || !editor.values.schedule) return undefined;
    return { ...editor.values.form, notification: editor.values.schedule.notification };
  }

  /** Changes the address for notifications, and enables them: without that, the forms have no field for it. */
  function changeNotification(kind: Kind, changed: object): void {
    const notification = { ...changed, notify_email_enabled: true } as RunNotification;
    if (kind === 'assistant') return assistants().updateScheduleSettings({ notification });
    const { schedule } = agents().editor!.values;
    agents().updateScheduleForm({ ...schedule!, notification });
  }
  function changeSection(kind: Kind, section: string, changed: unknown): void {
    if (kind === 'agent') agents().updateForm({ [section]: changed });
    else if (section === 'prompt_slots') assistants().updatePromptSlots(changed as object);
    else assistants().updateForm({ [section]: changed });
  }

  return {
    assistants,
    editorOf,
    valuesOf,
    open(kind: Kind, index: 0 | 1): void {
      if (kind === 'assistant') void assistants().loadAgentForEdit(IDS.assistant[index]);
      else void agents().editAgent(IDS.agent[index]);
    },
    /** Changes the field at a path of `valuesOf`. */
    type(kind: Kind, path: string, value: string): void {
      const [section = ''] = path.split('.');
      const { [section]: changed } = withValueAt(valuesOf(kind), path, value);
      if (section === 'notification') changeNotification(kind, changed as object);
      else changeSection(kind, section, changed);
    },
    save: (kind: Kind): Promise<unknown> =>
      kind === 'assistant' ? assistants().saveForm() : agents().saveForm(),
    discard: (kind: Kind): void =>
      void (kind === 'assistant' ? assistants().discardEdits() : agents().closeForm()),
    async restart(): Promise<void> {
      window.dispatchEvent(new Event('pagehide'));
      view.unmount();
      Toast.hide();
      // Until the old page has stopped writing.
      await vi.advanceTimersByTimeAsync(500);
      // A variable of the module, which a real restart would empty.
      parkedForms.clear();
      view = mountStores(Watch);
    },
    close: () => view.unmount(),
  };
}
