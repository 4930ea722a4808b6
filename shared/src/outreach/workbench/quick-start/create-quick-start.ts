import { createStore } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { createCreation, newKey } from './creation';
import {
  buildInitialDraft,
  fillGaps,
  defaultSettings,
  type OutreachQuickStartDraft,
  type QuickStartUserData,
  type QuickStartSource,
} from './draft';
import { createDrafting } from './drafting';
import { selectorCollapsesForManual } from './layout';
import type { SavedQuickStart, QuickStartProps, QuickStartState } from './state';

/** After this time a creation started before a restart has ended, and its assistant may have been changed since. */
const MAX_CREATION_MS = 5 * 60 * 1000;

/**
 * State and actions of the quick start. Generating a draft (`drafting.ts`) and creating the assistant (`creation.ts`) run
 * independently.
 */
export function createQuickStart(initialProps: QuickStartProps) {
  const props = { ...initialProps };
  const store = createStore<QuickStartState>(() => ({
    phase: 'choose',
    option: null,
    isFormOpen: false,
    isSelectorCollapsed: false,
    isMoreOpen: false,
    draft: buildInitialDraft(props.userData),
    hasUnsubmittedDraft: false,
    replaced: null,
    key: newKey(),
    job: null,
    sent: null,
    isCapacityTouched: false,
    fullAutoConsent: 'unasked',
    hasTriedToSubmit: false,
    generating: { source: 'kb', step: 'reading', error: null },
    creating: { step: 'creating_agent', error: null },
  }));
  const { getState: get, setState: set } = store;
  const creation = createCreation(store, props);
  /** The user had no mailbox at the last check. */
  let lacksMailbox = false;

  const update = (fields: Partial<OutreachQuickStartDraft>) =>
    set(({ draft, fullAutoConsent }) => ({
      draft: { ...draft, ...fields },
      hasUnsubmittedDraft: true,
      fullAutoConsent: fields.executionMode === undefined ? fullAutoConsent : 'decided',
    }));

  const openForm = () =>
    set({
      option: 'manual',
      hasTriedToSubmit: false,
      isFormOpen: true,
      isSelectorCollapsed: selectorCollapsesForManual(props.layout),
    });
  const drafting = createDrafting(store, props, { isCreating: creation.isRunning, openForm });

  /** Restores a draft stored before a restart, unless the user has started a new one. */
  function restore(saved: SavedQuickStart): void {
    const { draft, isFormOpen, isCapacityTouched, key, job = null, sent = null, replaced = null } = saved;
    const { phase, hasUnsubmittedDraft, draft: currentDraft, key: currentKey } = get();
    if (phase !== 'choose' || hasUnsubmittedDraft) return;
    if (job && Date.now() - job.since > MAX_CREATION_MS) return void restoreIfFailed(job.id, saved);
    set({
      phase: draft.source === 'manual' || isFormOpen ? 'choose' : 'preview',
      draft: deepPatch(currentDraft, draft),
      replaced,
      hasUnsubmittedDraft: !job,
      isCapacityTouched,
      key: key ?? currentKey,
      job,
      sent: sent && {
        ...sent,
        newest: deepPatch(currentDraft, sent.newest),
        earlier: sent.earlier.map((other) => deepPatch(currentDraft, other)),
      },
    });
    if (isFormOpen) openForm();
    drafting.offerPendingUndo();
    if (job) void creation.resume(job.id);
  }
  /**
   * Shows the draft as another window has changed it, since typing here would overwrite those changes. It is undefined if it was
   * submitted there.
   */
  function syncFromOtherWindow(saved: SavedQuickStart | undefined): void {
    const { phase } = get();
    if ((phase !== 'choose' && phase !== 'preview') || creation.isRunning()) return;
    set({ phase: 'choose', hasUnsubmittedDraft: false });
    if (saved) restore({ ...saved, job: null });
    else set({ draft: buildInitialDraft(props.userData), key: newKey(), sent: null });
  }
  /** Restores the draft if the creation failed while the client was closed; otherwise the user would lose it. */
  async function restoreIfFailed(jobId: string, saved: SavedQuickStart): Promise<void> {
    const error = await creation.readError(jobId);
    if (error === null || props.isSignedOut()) return;
    restore({ ...saved, job: null });
    showGlobalToast(`助手没有创建成功：${error}`, 'error');
  }
  const closeForm = () => set({ isFormOpen: false, isSelectorCollapsed: false, isMoreOpen: false });

  return {
    store,
    /** Updates the screen's props. */
    updateProps(change: Partial<QuickStartProps>): void {
      Object.assign(props, change);
      if (change.isMounted) drafting.offerPendingUndo();
    },
    /** Neither visible nor working in the background. */
    isIdle: () => !props.isMounted && !creation.isRunning() && get().phase !== 'generating',
    update,
    generate: drafting.generate,
    submit: creation.submit,
    openForm,
    setCapacity: (poolCapacity: number | null) => {
      set({ isCapacityTouched: true });
      update({ poolCapacity });
    },
    restore,
    syncFromOtherWindow,
    /** Called when data about the user was loaded: mailboxes, membership or readiness. */
    applyLoadedData(): void {
      const { userData } = props;
      const { readiness } = userData;
      const mailbox = buildInitialDraft(userData).emailAccountId;
      // A first mailbox connected during the setup is meant for this assistant.
      const isFirstMailbox = lacksMailbox && mailbox !== null;
      lacksMailbox = readiness !== undefined && mailbox === null;
      set(({ draft, option, isCapacityTouched }) => ({
        draft: fillGaps(
          isFirstMailbox ? { ...draft, emailAccountId: draft.emailAccountId ?? mailbox } : draft,
          userData,
          isCapacityTouched,
        ),
        option: option ?? (readiness ? defaultOption(readiness) : null),
      }));
    },
    choose(option: QuickStartSource): void {
      if (option === 'manual') return openForm();
      set({ option });
      closeForm();
    },
    backToOptions(): void {
      closeForm();
      const { readiness } = props.userData;
      const option = readiness && defaultOption(readiness);
      if (option && option !== 'manual') set({ option });
    },
    toggleMore: () =>
      set(({ isMoreOpen, isFormOpen, isSelectorCollapsed }) => ({
        isMoreOpen: !isMoreOpen,
        isSelectorCollapsed: isSelectorCollapsed || (!isMoreOpen && isFormOpen),
      })),
    toggleSelector: () => set(({ isSelectorCollapsed }) => ({ isSelectorCollapsed: !isSelectorCollapsed })),
    restoreDefaults(): void {
      const { draft, isCapacityTouched } = get();
      const defaults = defaultSettings(props.userData.tier);
      const replaced: Partial<OutreachQuickStartDraft> = Object.fromEntries(
        Object.entries(draft).filter(([name]) => name in defaults),
      );
      set({ isCapacityTouched: false });
      update(defaults);
      showGlobalToast('已恢复默认值', 'success', undefined, {
        label: '撤销',
        onPress() {
          // Does not undo if the draft was submitted, its mails were edited or a new one was generated since.
          const { draft: current, hasUnsubmittedDraft } = get();
          if (!hasUnsubmittedDraft || current.emailSteps !== defaults.emailSteps) return;
          set({ isCapacityTouched });
          update(replaced);
        },
      });
    },
    confirmAuto(isConfirmed: boolean): void {
      set({ fullAutoConsent: isConfirmed ? 'decided' : 'unasked' });
      if (isConfirmed) void creation.submit();
    },
    backToChoosing(): void {
      closeForm();
      set({ phase: 'choose' });
    },
    /** Switches to the manual form. Removes the generated draft, but keeps the user's own input. */
    switchToManual(): void {
      drafting.abort();
      const { draft, isCapacityTouched } = get();
      const { agentName, emailAccountId, seaGroupIds, companyBasicIds } = draft;
      if (draft.source !== 'manual') {
        drafting.offerUndo('已恢复默认值', { phase: 'preview', draft, isCapacityTouched });
        const defaults = buildInitialDraft(props.userData, 'manual');
        set({
          isCapacityTouched: false,
          draft: {
            ...defaults,
            agentName: agentName || defaults.agentName,
            emailAccountId: emailAccountId ?? defaults.emailAccountId,
            // Without this the selected customers would become all customers.
            seaGroupIds,
            companyBasicIds,
          },
        });
      }
      set({ phase: 'choose' });
      openForm();
    },
    leaveCreation(): void {
      if (creation.isRunning()) showGlobalToast('创建仍在后台进行，完成后会打开新助手', 'info');
      creation.leave();
    },
  };
}
export type QuickStart = ReturnType<typeof createQuickStart>;

function defaultOption({
  kb_ready,
  eligible_prospect_count,
}: NonNullable<QuickStartUserData['readiness']>): QuickStartSource {
  if (kb_ready) return 'kb';
  return eligible_prospect_count > 0 ? 'prospects' : 'manual';
}
