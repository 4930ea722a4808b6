import { createStore } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { createCreation, newKey } from './creation';
import {
  buildInitialDraft,
  fillGaps,
  defaultSettings,
  scopeOf,
  withChosenMailbox,
  withCompanies,
  type OutreachQuickStartDraft,
  type QuickStartUserData,
  type QuickStartSource,
} from './draft';
import { createDrafting } from './drafting';
import { selectorCollapsesForManual } from './layout';
import { createRestoring } from './restoring';
import type { QuickStartProps, QuickStartState } from './state';

const FORM_CLOSED = { isFormOpen: false, isSelectorCollapsed: false, isMoreOpen: false };

/**
 * State and actions of the quick start. Generating a draft (`drafting.ts`) and creating the assistant (`creation.ts`) run
 * independently; `restoring.ts` restores stored drafts.
 */
export function createQuickStart(initialProps: QuickStartProps) {
  const props = { ...initialProps };
  const store = createStore<QuickStartState>(() => ({
    phase: 'choose',
    option: null,
    ...FORM_CLOSED,
    draft: buildInitialDraft(props.userData),
    hasUnsubmittedDraft: false,
    replaced: null,
    key: newKey(),
    job: null,
    sent: null,
    unsettled: {},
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
  const drafting = createDrafting(store, props, {
    isCreating: creation.isRunning,
    openForm,
    restoreIfFailed: (jobId, submitted) => restoring.restoreIfFailed(jobId, submitted),
  });
  /**
   * Called when the screen opens, with the companies that the user has selected elsewhere, if any. Alone they are no draft to be
   * stored. While an assistant is being created they are for the next one.
   */
  function openFor(companyIds: readonly number[]): void {
    const isCreating = creation.isRunning();
    if (!companyIds.length && (isCreating || get().phase === 'generating')) return;
    set(({ draft, isFormOpen, option, hasUnsubmittedDraft, phase }) => ({
      // Otherwise the companies are from an earlier opening that has led to nothing.
      draft: withCompanies(
        hasUnsubmittedDraft || (isFormOpen && !isCreating) || phase === 'generating'
          ? draft
          : { ...draft, companyBasicIds: [] },
        companyIds,
      ),
      hasUnsubmittedDraft: hasUnsubmittedDraft || isCreating,
      option: isFormOpen || !companyIds.length ? option : 'prospects',
    }));
  }
  const restoring = createRestoring(store, props, { creation, drafting, openForm, openFor });

  return {
    store,
    ...restoring,
    openFor,
    /** Updates the screen's props. */
    updateProps(change: Partial<QuickStartProps>): void {
      Object.assign(props, change);
      if (change.isMounted) drafting.offerPendingUndo();
    },
    /** Called when data about the user was loaded: mailboxes, membership or readiness. */
    applyLoadedData(): void {
      const { userData } = props;
      const { readiness } = userData;
      const mailbox = buildInitialDraft(userData).emailAccountId;
      // A first mailbox connected during the setup is meant for this assistant.
      const isFirstMailbox = lacksMailbox && mailbox !== null;
      lacksMailbox = readiness !== undefined && mailbox === null;
      const isDisconnected = (wanted: number) =>
        userData.mailboxes.some(({ id, status }) => id === wanted && status === 'DISCONNECTED');
      set(({ draft, option, isCapacityTouched }) => {
        const { emailAccountId: current, chosenMailboxId: chosen } = draft;
        const needsMailbox = current === null ? isFirstMailbox : isDisconnected(current);
        let emailAccountId = needsMailbox ? mailbox : current;
        // Another one does not replace the user's choice, which returns when it is connected again.
        if (chosen) emailAccountId = isDisconnected(chosen) ? null : chosen;
        return {
          draft: fillGaps({ ...draft, emailAccountId }, userData, isCapacityTouched),
          option: option ?? (readiness ? defaultOption(readiness) : null),
        };
      });
    },
    /** Neither visible nor working in the background. */
    isIdle: () => !props.isMounted && !creation.isRunning() && get().phase !== 'generating',

    choose(option: QuickStartSource): void {
      if (option === 'manual') return openForm();
      set({ ...FORM_CLOSED, option });
    },
    openForm,
    /** Closes the manual form, and selects a generated draft instead if one is possible. */
    closeForm(): void {
      const { readiness } = props.userData;
      const option = readiness && defaultOption(readiness);
      set({ ...FORM_CLOSED, ...(option && option !== 'manual' && { option }) });
    },
    toggleMore: () =>
      set(({ isMoreOpen, isFormOpen, isSelectorCollapsed }) => ({
        isMoreOpen: !isMoreOpen,
        // Gives the form the whole width for these settings.
        isSelectorCollapsed: isSelectorCollapsed || (!isMoreOpen && isFormOpen),
      })),
    toggleSelector: () => set(({ isSelectorCollapsed }) => ({ isSelectorCollapsed: !isSelectorCollapsed })),

    update,
    setCapacity: (poolCapacity: number | null) => {
      set({ isCapacityTouched: true });
      update({ poolCapacity });
    },
    chooseMailbox: (id: number | null) => update({ emailAccountId: id, chosenMailboxId: id }),
    restoreDefaults(): void {
      const { draft, isCapacityTouched } = get();
      const defaults = defaultSettings(props.userData.tier);
      const previous: Partial<OutreachQuickStartDraft> = Object.fromEntries(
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
          // Companies added since are kept.
          update(withCompanies({ ...current, ...previous }, current.companyBasicIds));
        },
      });
    },

    generate: drafting.generate,
    offerPendingUndo: drafting.offerPendingUndo,
    /**
     * Stops generating and opens the manual form. If the draft was generated earlier, defaults replace it, except its name, mailbox
     * and customers.
     */
    switchToManual(): void {
      drafting.abort();
      const { draft, isCapacityTouched } = get();
      const { agentName, emailAccountId } = draft;
      if (draft.source !== 'manual') {
        drafting.offerUndo('已恢复默认值', { phase: 'preview', draft, isCapacityTouched });
        const defaults = buildInitialDraft(props.userData, 'manual');
        set({
          isCapacityTouched: false,
          draft: withChosenMailbox(
            {
              ...defaults,
              agentName: agentName || defaults.agentName,
              emailAccountId: emailAccountId ?? defaults.emailAccountId,
              // Without this the selected customers would become all customers.
              ...scopeOf(draft),
            },
            draft,
          ),
        });
      }
      set({ phase: 'choose' });
      openForm();
    },
    leavePreview: () => set({ ...FORM_CLOSED, phase: 'choose' }),

    submit: creation.submit,
    confirmAuto(isConfirmed: boolean): void {
      set({ fullAutoConsent: isConfirmed ? 'decided' : 'unasked' });
      if (isConfirmed) void creation.submit();
    },
    leaveCreation(): void {
      if (creation.isRunning()) showGlobalToast('创建仍在后台进行，完成后会打开新助手', 'info');
      creation.backToDraft();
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
