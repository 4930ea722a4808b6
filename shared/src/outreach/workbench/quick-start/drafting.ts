import type { StoreApi } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { rebase } from '@/platform/rebase';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { showOutreachLinkToast } from '../../outreach-toasts';
import { newKey } from './creation';
import {
  applyGeneratedDraft,
  scopeOf,
  withChosenMailbox,
  withCompanies,
  type OutreachQuickStartDraft,
} from './draft';
import { generateDraft } from './generate-draft';
import type { Progress, QuickStartProps, QuickStartState, SavedQuickStart } from './state';

const GENERATED = '配置草案已生成，确认或微调后即可开启';

interface Dependencies {
  /** An assistant is being created from the previous draft. */
  isCreating: () => boolean;
  openForm: () => void;
  /** Shows a submitted draft again if its creation fails. */
  restoreIfFailed: (jobId: string, submitted: SavedQuickStart) => Promise<void>;
}

/** Generates a draft from the company profile or from customers. A new request cancels the previous one. */
export function createDrafting(
  { getState: get, setState: set }: StoreApi<QuickStartState>,
  props: Readonly<QuickStartProps>,
  { isCreating, openForm, restoreIfFailed }: Dependencies,
) {
  let current = new AbortController();

  async function generate(source: 'kb' | 'prospects'): Promise<void> {
    current.abort();
    current = new AbortController();
    const { signal } = current;
    const phaseBefore = get().phase === 'preview' ? 'preview' : 'choose';
    const updateProgress = (change: Partial<Progress>) =>
      set(({ generating }) => ({ generating: { ...generating, ...change } }));
    set({ phase: 'generating', generating: { source, step: 'reading', error: null } });
    const { draft } = get();
    const result = await generateDraft(source, draft, {
      signal,
      onStep: (step) => updateProgress({ step }),
    });
    if (!result || props.isSignedOut()) return;
    if (result.error !== undefined) {
      updateProgress({ error: result.error });
      if (!props.isMounted) showOutreachLinkToast(result.error, 'error', NAVIGATION_ROUTES.OUTREACH_NEW);
      return;
    }
    const { draft: kept, hasUnsubmittedDraft } = get();
    const addedIds = kept.companyBasicIds.filter((id) => !draft.companyBasicIds.includes(id));
    // Another window may have deselected some meanwhile. If it has submitted the draft, they are missing here, but still selected.
    const removedIds = hasUnsubmittedDraft
      ? draft.companyBasicIds.filter((id) => !kept.companyBasicIds.includes(id))
      : [];
    const generated = withCompanies(applyGeneratedDraft(result.draft, props.userData), addedIds);
    const companyBasicIds = generated.companyBasicIds.filter((id) => !removedIds.includes(id));
    showDraft(withChosenMailbox({ ...generated, companyBasicIds }, kept), phaseBefore);
    if (!props.isMounted) showOutreachLinkToast(GENERATED, 'success', NAVIGATION_ROUTES.OUTREACH_NEW);
    else if (get().replaced) offerPendingUndo();
    else showGlobalToast(GENERATED, 'success');
  }
  /** Shows a generated draft. Keeps the user's own, so that the replacement can be undone. */
  function showDraft(generated: OutreachQuickStartDraft, phaseBefore: QuickStartState['phase']): void {
    const { draft, hasUnsubmittedDraft, isCapacityTouched, job, sent } = get();
    if (job && !hasUnsubmittedDraft)
      void restoreIfFailed(job.id, { draft, isFormOpen: phaseBefore === 'choose', isCapacityTouched, sent });
    // Keeps the key while a creation may be unconfirmed; a new key would create a second assistant.
    if (!isCreating() && !sent) set({ key: newKey() });
    set({
      phase: 'preview',
      draft: generated,
      replaced: hasUnsubmittedDraft ? { phase: phaseBefore, draft, isCapacityTouched } : null,
      hasUnsubmittedDraft: true,
      isCapacityTouched: false,
      fullAutoConsent: 'unasked',
      isMoreOpen: false,
      hasTriedToSubmit: false,
    });
  }
  /** Shows a notice that can bring back the previous draft. */
  function offerUndo(text: string, previous: NonNullable<QuickStartState['replaced']>): void {
    const scope = scopeOf(get().draft);
    const undo = () => {
      const { phase, draft, isCapacityTouched } = get();
      if (phase !== 'preview' && phase !== 'choose') return;
      set({
        ...previous,
        // Customers that the user has selected or deselected since the notice appeared stay so.
        draft: { ...previous.draft, ...rebase(scope, scopeOf(draft), scopeOf(previous.draft)) },
        // The current one may have been submitted since, here or in another window.
        hasUnsubmittedDraft: true,
        fullAutoConsent: 'unasked',
      });
      if (previous.phase === 'choose') openForm();
      // The user may have edited the draft that this removes.
      offerUndo('已撤销', { phase, draft, isCapacityTouched });
    };
    showGlobalToast(text, 'success', undefined, { label: '撤销', onPress: undo });
  }
  /**
   * If a generated draft has replaced the user's own, offers to undo that in the window that is visible. Called again when the
   * screen becomes visible.
   */
  function offerPendingUndo(): void {
    const { replaced } = get();
    if (!replaced || !props.isMounted || document.hidden) return;
    set({ replaced: null });
    offerUndo(GENERATED, replaced);
  }
  return { generate, offerUndo, offerPendingUndo, abort: () => current.abort() };
}
