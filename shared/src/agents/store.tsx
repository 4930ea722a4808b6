import { createStore, type StoreApi } from 'zustand';
import { ChatContext } from '@/conversation/chat-context';
import { defineAccountStore } from '@/core/auth';
import { useCreditStore } from '@/credit/store';
import { navigationContext } from '@/navigation/navigation-context';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import { accountActions } from '@/core/auth/account-actions';
import { subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { getNormalizedWebPathFromWindow } from '@/routing/web-path';
import type { AgentCreateRequest } from './model/record';
import type { AgentFormSession, AgentState } from './state/types';

export type { AgentFormSession, AgentState } from './state/types';

const isOnAgentRoute = () => getNormalizedWebPathFromWindow() === NAVIGATION_ROUTES.AGENT;
/** Applies changed fields to the form; an agent's type never changes. */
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
    // Most screens show no agents, so the actions are loaded when one is first called.
    const loadActions = accountActions(async () =>
      (await import('./state/actions')).createActions(store, { auth, ...stores }),
    );
    const updateEditor = (update: (editor: AgentFormSession) => Partial<AgentFormSession>) =>
      store.setState(({ editor }) => (editor ? { editor: { ...editor, ...update(editor) } } : {}));
    /** Runs an action on the form that is open now, even if another one opens while the actions load. */
    const withEditor = async <Result,>(
      run: (
        actions: Awaited<ReturnType<typeof loadActions>>,
        editor: AgentFormSession | null,
      ) => Result | Promise<Result>,
    ): Promise<Result> => {
      const { editor } = store.getState();
      return run(await loadActions(), editor);
    };

    const store: StoreApi<AgentState> = createStore((set) => ({
      agents: [],
      isLoadingAgents: false,
      agentsLoaded: false,
      agentsFailure: null,
      isAutoCreatingAgent: false,
      editor: null,
      isCreating: false,
      isFormVisible: false,

      refreshAgents: async (options) => (await loadActions()).refreshAgents(options),
      deleteAgent: async (id, texts) => (await loadActions()).deleteAgent(id, texts),
      copyAgent: async (id) => (await loadActions()).copyAgent(id),
      createAudience: async (input, form) => (await loadActions()).createAudience(input, form),

      openNewForm: async () => (await loadActions()).openNewForm(),
      editAgent: async (id) => (await loadActions()).editAgent(id),
      closeForm: () => withEditor((actions, editor) => actions.closeForm(editor)),
      restoreForm: async () => (await loadActions()).forms.restore(),
      setFormVisible: (isFormVisible) => set({ isFormVisible }),
      updateForm: (fields) =>
        updateEditor(({ values }) => ({
          values: { ...values, form: applyCreateFormUpdate(values.form, fields) },
        })),
      updateScheduleForm: (schedule) => updateEditor(({ values }) => ({ values: { ...values, schedule } })),
      setFormScrollTarget: (formScrollTarget) => updateEditor(() => ({ formScrollTarget })),
      retrySchedule: () => withEditor((actions, editor) => actions.retrySchedule(editor)),
      saveForm: () => withEditor((actions, editor) => actions.save(editor)),

      addSmartConfigFiles: (files) =>
        withEditor((actions, editor) => actions.smartFill.addFiles(editor, files)),
      removeSmartConfigFile: (id) =>
        updateEditor(({ smartConfigFiles }) => ({
          smartConfigFiles: smartConfigFiles.filter((file) => file.id !== id),
        })),
      startSmartFill: (request) => withEditor((actions, editor) => actions.smartFill.start(editor, request)),
      applyPendingAutofill: () => withEditor((actions, editor) => actions.smartFill.applyPending(editor)),
      discardPendingAutofill: () => updateEditor(() => ({ smartFill: null })),

      runAgentHeadless: async (id, options) => (await loadActions()).runs.runAgentHeadless(id, options),
      runAgentImmediately: async (id) => (await loadActions()).runs.runAgentImmediately(id),
      startNewConversation: async (id) => (await loadActions()).runs.startNewConversation(id),
      openAgentConversation: async (chatId) => (await loadActions()).runs.openAgentConversation(chatId),
    }));

    return {
      store,
      // The first screen shows no agents, so they are loaded only on their own page.
      async load() {
        if (!isOnAgentRoute()) return true;
        const response = await (await loadActions()).loadAgents();
        return response?.error === undefined;
      },
      follow(reload) {
        let wasOnRoute = isOnAgentRoute();
        const unsubscribeRoute = subscribeRoute(() => {
          const isOnRoute = isOnAgentRoute();
          if (isOnRoute && !wasOnRoute) reload();
          wasOnRoute = isOnRoute;
        });
        const unsubscribeNavigation = stores.navigation.subscribe((now, before) => {
          if (now.selectedOrgMemberUserId !== before.selectedOrgMemberUserId) reload();
        });
        const unsubscribeEvents = subscribeCrossPlatformEvents({
          // A finished run has found more companies.
          'chat:streamDone'({ chatId }) {
            if (store.getState().agents.some((agent) => agent.schedule_chat_id === chatId)) reload();
          },
          'chat:deleted'({ chatId }) {
            if (store.getState().agents.length)
              void loadActions().then(({ forgetChat }) => forgetChat(chatId));
          },
        });
        return () => {
          unsubscribeRoute();
          unsubscribeNavigation();
          unsubscribeEvents();
          // Unsaved input must still be there when the user returns.
          if (store.getState().editor) void loadActions().then(({ forms }) => forms.show(null));
        };
      },
    };
  },
  useStores,
);
export const AgentProvider = agents.Provider;
export const useAgentContext = agents.useContext;
/** The store itself, for callbacks. */
export const useAgentStore = agents.useStoreApi;
