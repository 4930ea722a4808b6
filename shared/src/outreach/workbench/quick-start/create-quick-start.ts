import { createStore } from 'zustand';
import { deepPatch } from '@/agents/model/deep-patch';
import { showGlobalToast } from '@/design/theme';
import { createCreation, newKey } from './creation';
import {
  buildInitialDraft,
  fillGaps,
  usualSettings,
  type OutreachQuickStartDraft,
  type QuickStartKnown,
  type QuickStartSource,
} from './draft';
import { createDrafting } from './drafting';
import { selectorCollapsesForManual } from './layout';
import type { BegunQuickStart, QuickStartHost, QuickStartState } from './state';

/** A creation that was begun before a restart is over by then, and its assistant may have been changed since. */
const CREATION_ENDS_MS = 5 * 60 * 1000;

/** Prepares an assistant and has it drafted; `creation.ts` makes it. Both jobs are followed on their own, so neither ends the other. */
export function createQuickStart(first: QuickStartHost) {
  const host = { ...first };
  const store = createStore<QuickStartState>(() => ({
    phase: 'choose',
    option: null,
    isFormOpen: false,
    isSelectorCollapsed: false,
    isMoreOpen: false,
    draft: buildInitialDraft(host.known),
    isUnsent: false,
    key: newKey(),
    job: null,
    sent: null,
    isCapacityTouched: false,
    auto: 'unasked',
    isAttempted: false,
    generating: { source: 'kb', step: 'reading', error: null },
    creating: { step: 'creating_agent', error: null },
  }));
  const { getState: get, setState: set } = store;
  const creation = createCreation(store, host);
  /** The user has no mailbox to send from. */
  let lacksMailbox = false;

  const update = (fields: Partial<OutreachQuickStartDraft>) =>
    set(({ draft, auto }) => ({
      draft: { ...draft, ...fields },
      isUnsent: true,
      auto: fields.executionMode === undefined ? auto : 'decided',
    }));

  const openForm = () =>
    set({
      option: 'manual',
      isAttempted: false,
      isFormOpen: true,
      isSelectorCollapsed: selectorCollapsesForManual(host.layout),
    });
  const drafting = createDrafting(store, host, { isCreating: creation.isRunning, openForm });

  /** Left when the client was closed. Whatever has been begun since is newer. */
  function takeUp(begun: BegunQuickStart): void {
    const { draft, isFormOpen, isCapacityTouched, key, job = null, sent = null } = begun;
    const { phase, isUnsent, draft: now, key: ownKey } = get();
    if (phase !== 'choose' || isUnsent) return;
    if (job && Date.now() - job.since > CREATION_ENDS_MS) return void giveBackFailed(job.id, begun);
    set({
      phase: draft.source === 'manual' ? 'choose' : 'preview',
      draft: deepPatch(now, draft),
      isUnsent: !job,
      isCapacityTouched,
      key: key ?? ownKey,
      job,
      sent: sent && { ...sent, draft: deepPatch(now, sent.draft) },
    });
    if (isFormOpen) openForm();
    if (job) void creation.takeUp(job.id);
  }
  /** Another window goes on with what is shown here, or has handed it in (undefined): typing here would replace its words. */
  function followWindow(begun: BegunQuickStart | undefined): void {
    const { phase } = get();
    if ((phase !== 'choose' && phase !== 'preview') || creation.isRunning()) return;
    set({ phase: 'choose', isUnsent: false });
    if (begun) takeUp({ ...begun, job: null });
    else set({ draft: buildInitialDraft(host.known), key: newKey(), sent: null });
  }
  /** Nobody has heard that no assistant was made of it: all that was written would be gone. */
  async function giveBackFailed(jobId: string, begun: BegunQuickStart): Promise<void> {
    const error = await creation.whyFailed(jobId);
    if (error === null || host.hasLeft()) return;
    takeUp({ ...begun, job: null });
    showGlobalToast(`助手没有创建成功：${error}`, 'error');
  }
  const closeForm = () => set({ isFormOpen: false, isSelectorCollapsed: false, isMoreOpen: false });

  return {
    store,
    /** The screen has been drawn anew. */
    follow: (change: Partial<QuickStartHost>) => void Object.assign(host, change),
    /** Neither on the screen nor under way. */
    isIdle: () => !host.isShown && !creation.isRunning() && get().phase !== 'generating',
    update,
    generate: drafting.generate,
    submit: creation.submit,
    openForm,
    setCapacity: (poolCapacity: number | null) => {
      set({ isCapacityTouched: true });
      update({ poolCapacity });
    },
    takeUp,
    followWindow,
    /** Something has become known: what the user has, or may do. */
    learn(): void {
      const { known } = host;
      const { readiness } = known;
      const mailbox = buildInitialDraft(known).emailAccountId;
      // Whoever binds a first mailbox while an assistant is being prepared means it for this one.
      const isFirst = lacksMailbox && mailbox !== null;
      lacksMailbox = readiness !== undefined && mailbox === null;
      set(({ draft, option, isCapacityTouched }) => ({
        draft: fillGaps(
          isFirst ? { ...draft, emailAccountId: draft.emailAccountId ?? mailbox } : draft,
          known,
          isCapacityTouched,
        ),
        option: option ?? (readiness ? firstOption(readiness) : null),
      }));
    },
    choose(option: QuickStartSource): void {
      if (option === 'manual') return openForm();
      set({ option });
      closeForm();
    },
    backToOptions(): void {
      closeForm();
      const { readiness } = host.known;
      const usual = readiness && firstOption(readiness);
      if (usual && usual !== 'manual') set({ option: usual });
    },
    toggleMore: () =>
      set(({ isMoreOpen, isFormOpen, isSelectorCollapsed }) => ({
        isMoreOpen: !isMoreOpen,
        isSelectorCollapsed: isSelectorCollapsed || (!isMoreOpen && isFormOpen),
      })),
    toggleSelector: () => set(({ isSelectorCollapsed }) => ({ isSelectorCollapsed: !isSelectorCollapsed })),
    restoreDefaults(): void {
      const { draft, isCapacityTouched } = get();
      const usual = usualSettings(host.known.tier);
      const replaced: Partial<OutreachQuickStartDraft> = Object.fromEntries(
        Object.entries(draft).filter(([name]) => name in usual),
      );
      set({ isCapacityTouched: false });
      update(usual);
      showGlobalToast('已恢复默认值', 'success', undefined, {
        label: '撤销',
        onPress() {
          // Mails written since, or another draft, are newer than what was there before.
          if (get().draft.emailSteps !== usual.emailSteps) return;
          set({ isCapacityTouched });
          update(replaced);
        },
      });
    },
    confirmAuto(isWanted: boolean): void {
      set({ auto: isWanted ? 'decided' : 'unasked' });
      if (isWanted) void creation.submit();
    },
    backToChoosing: () => set({ phase: 'choose', isMoreOpen: false }),
    /** What the user has written stays; only what was drafted for them goes. */
    fillInInstead(): void {
      drafting.abort();
      const { draft } = get();
      const { agentName, emailAccountId, seaGroupIds, companyBasicIds } = draft;
      if (draft.source !== 'manual') {
        const usual = buildInitialDraft(host.known, 'manual');
        set({
          isCapacityTouched: false,
          draft: {
            ...usual,
            agentName: agentName || usual.agentName,
            emailAccountId: emailAccountId ?? usual.emailAccountId,
            // Chosen customers would become all customers.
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

function firstOption({
  kb_ready,
  eligible_prospect_count,
}: NonNullable<QuickStartKnown['readiness']>): QuickStartSource {
  if (kb_ready) return 'kb';
  return eligible_prospect_count > 0 ? 'prospects' : 'manual';
}
