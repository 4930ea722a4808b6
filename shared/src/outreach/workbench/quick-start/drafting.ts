import type { StoreApi } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { showOutreachLinkToast } from '../../outreach-toasts';
import { newKey } from './creation';
import { applyGeneratedDraft } from './draft';
import { generateDraft } from './generate-draft';
import type { Progress, QuickStartProps, QuickStartState } from './state';

interface Dependencies {
  /** An assistant is being created from the previous draft. */
  isCreating: () => boolean;
  openForm: () => void;
}

/** Generates a draft from the company profile or from customers. A new request cancels the previous one. */
export function createDrafting(
  { getState: get, setState: set }: StoreApi<QuickStartState>,
  props: Readonly<QuickStartProps>,
  { isCreating, openForm }: Dependencies,
) {
  let current = new AbortController();

  async function generate(source: 'kb' | 'prospects'): Promise<void> {
    current.abort();
    current = new AbortController();
    const { signal } = current;
    const previousPhase = get().phase === 'preview' ? 'preview' : 'choose';
    const updateProgress = (job: Partial<Progress>) =>
      set(({ generating }) => ({ generating: { ...generating, ...job } }));
    set({ phase: 'generating', generating: { source, step: 'reading', error: null } });
    const result = await generateDraft(source, get().draft, {
      signal,
      onStep: (step) => updateProgress({ step }),
    });
    if (!result || props.isSignedOut()) return;
    if (result.error !== undefined) {
      updateProgress({ error: result.error });
      if (!props.isMounted) showOutreachLinkToast(result.error, 'error', NAVIGATION_ROUTES.OUTREACH_NEW);
      return;
    }
    const { draft: before, hasUnsubmittedDraft, isCapacityTouched, sent } = get();
    // Keeps the key while a creation may be unconfirmed; a new key would create a second assistant.
    if (!isCreating() && !sent) set({ key: newKey() });
    set({
      phase: 'preview',
      draft: applyGeneratedDraft(result.draft, props.userData),
      hasUnsubmittedDraft: true,
      isCapacityTouched: false,
      fullAutoConsent: 'unasked',
      isMoreOpen: false,
      hasTriedToSubmit: false,
    });
    const message = '配置草案已生成，确认或微调后即可开启';
    const undo = () => {
      const { phase } = get();
      if (phase !== 'preview' && phase !== 'choose') return;
      set({ phase: previousPhase, draft: before, isCapacityTouched });
      if (previousPhase === 'choose') openForm();
    };
    // Offers to undo if the draft has replaced the user's own input.
    const action = hasUnsubmittedDraft ? { label: '撤销', onPress: undo } : undefined;
    if (props.isMounted) showGlobalToast(message, 'success', undefined, action);
    else showOutreachLinkToast(message, 'success', NAVIGATION_ROUTES.OUTREACH_NEW);
  }
  return { generate, abort: () => current.abort() };
}
