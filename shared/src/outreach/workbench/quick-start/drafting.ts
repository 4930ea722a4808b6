import type { StoreApi } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { tellElsewhere } from '../../tell-elsewhere';
import { newKey } from './creation';
import { applyGeneratedDraft } from './draft';
import { generateDraft } from './generate-draft';
import type { Job, QuickStartHost, QuickStartState } from './state';

interface Others {
  /** An assistant is being created of the former draft. */
  isCreating: () => boolean;
  openForm: () => void;
}

/** Has an assistant drafted from what is known of the company or its customers; only the last request counts. */
export function createDrafting(
  { getState: get, setState: set }: StoreApi<QuickStartState>,
  host: Readonly<QuickStartHost>,
  { isCreating, openForm }: Others,
) {
  let current = new AbortController();

  async function generate(source: 'kb' | 'prospects'): Promise<void> {
    current.abort();
    current = new AbortController();
    const { signal } = current;
    const from = get().phase === 'preview' ? 'preview' : 'choose';
    const tell = (job: Partial<Job>) => set(({ generating }) => ({ generating: { ...generating, ...job } }));
    set({ phase: 'generating', generating: { source, step: 'reading', error: null } });
    const made = await generateDraft(source, get().draft, { signal, onStep: (step) => tell({ step }) });
    if (!made || host.hasLeft()) return;
    if (made.error !== undefined) {
      tell({ error: made.error });
      if (!host.isShown) tellElsewhere(made.error, 'error', NAVIGATION_ROUTES.OUTREACH_NEW);
      return;
    }
    const { draft: before, isCapacityTouched, sent } = get();
    // While the service may have created an assistant, the key stays: another one would create a second assistant.
    if (!isCreating() && !sent) set({ key: newKey() });
    set({
      phase: 'preview',
      draft: applyGeneratedDraft(made.draft, host.known),
      isUnsent: true,
      isCapacityTouched: false,
      auto: 'unasked',
      isMoreOpen: false,
      isAttempted: false,
    });
    const done = '配置草案已生成，确认或微调后即可开启';
    const undo = () => {
      const { phase } = get();
      if (phase !== 'preview' && phase !== 'choose') return;
      set({ phase: from, draft: before, isCapacityTouched });
      if (from === 'choose') openForm();
    };
    // The user's own words have given way to it.
    const hasWords = before.targetProfileDescription.trim() || before.signature.trim();
    const action = hasWords ? { label: '撤销', onPress: undo } : undefined;
    if (host.isShown) showGlobalToast(done, 'success', undefined, action);
    else tellElsewhere(done, 'success', NAVIGATION_ROUTES.OUTREACH_NEW);
  }
  return { generate, abort: () => current.abort() };
}
