import { createStore, type StoreApi } from 'zustand';
import { ChatContext } from '@/conversation/chat-context';
import { defineAccountStore } from '@/core/auth';
import { useCreditStore } from '@/credit/store';
import { navigationContext } from '@/navigation/navigation-context';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import { onFirstUse } from '@/platform/on-first-use';
import { subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { getNormalizedWebPathFromWindow } from '@/routing/web-path';
import { deepPatch } from './model/deep-patch';
import type { AgentCreateRequest, DeepPartial } from './model/record';
import type { AgentCreateSession, AgentState } from './state/types';

export type { AgentCreateSession, AgentState } from './state/types';

const isOnAgentRoute = () => getNormalizedWebPathFromWindow() === NAVIGATION_ROUTES.AGENT;
/** The kind of an agent never changes. */
const applyCreateFormUpdate = (
  form: AgentCreateRequest,
  { agent_type: _, ...fields }: DeepPartial<AgentCreateRequest>,
): AgentCreateRequest => deepPatch(form, fields);
const useStores = () => ({
  navigation: navigationContext.useStoreApi(),
  credit: useCreditStore(),
  chat: ChatContext.useStoreApi(),
});

const agents = defineAccountStore<AgentState, ReturnType<typeof useStores>>(
  'an AgentProvider',
  'useAgentContext',
  (auth, stores) => {
    const work = onFirstUse(async () =>
      (await import('./state/work')).createWork(store, { auth, ...stores }),
    );
    const change = (update: (editor: AgentCreateSession) => Partial<AgentCreateSession>) =>
      store.setState(({ editor }) => (editor ? { editor: { ...editor, ...update(editor) } } : {}));
    /** Works on the form that was open at the press, whatever is open once the work is at hand. */
    const withEditor = async <Result,>(
      deed: (
        its: Awaited<ReturnType<typeof work>>,
        editor: AgentCreateSession | null,
      ) => Result | Promise<Result>,
    ): Promise<Result> => {
      const { editor } = store.getState();
      return deed(await work(), editor);
    };
    const save = () => withEditor((its, editor) => its.save(editor));

    const store: StoreApi<AgentState> = createStore((set) => ({
      agents: [],
      isLoadingAgents: false,
      agentsLoaded: false,
      agentsFailure: null,
      isAutoCreatingAgent: false,
      editor: null,
      isCreating: false,
      isCreateViewFocused: false,

      refreshAgents: async (options) => (await work()).refreshAgents(options),
      deleteAgent: async (id, words) => (await work()).deleteAgent(id, words),
      copyAgent: async (id) => (await work()).copyAgent(id),
      createAudience: async (input, memory) => (await work()).createAudience(input, memory),

      openCreateModal: async (form) => (await work()).openCreateModal(form),
      editAgent: async (id) => (await work()).editAgent(id),
      closeCreateModal: () => withEditor((its, editor) => its.closeCreateModal(editor)),
      restoreCreateView: async () => (await work()).openings.restore(),
      setCreateViewFocused: (isCreateViewFocused) => set({ isCreateViewFocused }),
      updateCreateForm: (fields) =>
        change(({ createForm }) => ({ createForm: applyCreateFormUpdate(createForm, fields) })),
      updateScheduleForm: (value) => change(() => ({ schedule: { state: 'ready', value } })),
      setFormScrollTarget: (formScrollTarget) => change(() => ({ formScrollTarget })),
      retrySchedule: () => withEditor((its, editor) => its.retrySchedule(editor)),
      createAgent: save,
      updateAgent: save,

      addSmartConfigFiles: (files) => withEditor((its, editor) => its.smartFill.addFiles(editor, files)),
      removeSmartConfigFile: (id) =>
        change(({ smartConfigFiles }) => ({
          smartConfigFiles: smartConfigFiles.filter((file) => file.id !== id),
        })),
      extractCompanyInfo: (request) => withEditor((its, editor) => its.smartFill.extract(editor, request)),
      applyPendingAutofill: () => withEditor((its, editor) => its.smartFill.applyPending(editor)),
      discardPendingAutofill: () => change(() => ({ pendingAutofillResult: null })),

      runAgentHeadless: async (id, options) => (await work()).runs.runAgentHeadless(id, options),
      runAgentImmediately: async (id) => (await work()).runs.runAgentImmediately(id),
      startNewConversation: async (id) => (await work()).runs.startNewConversation(id),
      openAgentConversation: async (chatId) => (await work()).runs.openAgentConversation(chatId),
    }));

    return {
      store,
      // Nothing of the first screen shows the agents: they are read where their page is open.
      async load() {
        if (!isOnAgentRoute()) return true;
        const answer = await (await work()).loadAgents();
        return answer?.error === undefined;
      },
      follow(reload) {
        let wasThere = isOnAgentRoute();
        const stopRoute = subscribeRoute(() => {
          const isThere = isOnAgentRoute();
          if (isThere && !wasThere) reload();
          wasThere = isThere;
        });
        const stopShell = stores.navigation.subscribe((now, before) => {
          if (now.selectedOrgMemberUserId !== before.selectedOrgMemberUserId) reload();
        });
        // A run has ended, and the agent has found more.
        const stopEvents = subscribeCrossPlatformEvents({
          'chat:streamDone'({ chatId }) {
            if (store.getState().agents.some((agent) => agent.schedule_chat_id === chatId)) reload();
          },
          'chat:deleted'({ chatId }) {
            if (store.getState().agents.length) void work().then(({ forgetChat }) => forgetChat(chatId));
          },
        });
        return () => {
          stopRoute();
          stopShell();
          stopEvents();
          // Whoever comes back finds what was left in the form.
          if (store.getState().editor) void work().then(({ openings }) => openings.park());
        };
      },
    };
  },
  useStores,
);
export const AgentProvider = agents.Provider;
export const useAgentContext = agents.useContext;
/** The store itself, for reading inside callbacks. */
export const useAgentStore = agents.useStoreApi;
