import { useEffect, useMemo, useRef } from 'react';
import { useAuthContext } from '@/core/auth';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import { useKnowledgeBaseStore } from '../../store';
import type { KbEditedPage } from '../props';
import { createPageHighlights } from '../quotes/page-highlights';
import type { EditRole } from '../roles';
import { createEditRuntime, type EditRuntime } from '../runtime/create-edit-runtime';
import { requestStorageOf } from '../storage';

/** Publications in quick succession reload the page once. */
const REFRESH_DEBOUNCE_MS = 200;

/**
 * The runtimes by the store of the signed-in user and the owner of the knowledge base. They outlive the panel: a request may be on
 * its way.
 */
const runtimes = new WeakMap<object, Map<string, EditRuntime>>();
function runtimeOf(userStore: object, owner: string): EditRuntime {
  const byOwner = runtimes.get(userStore) ?? new Map<string, EditRuntime>();
  runtimes.set(userStore, byOwner);
  let runtime = byOwner.get(owner);
  if (!runtime) {
    runtime = createEditRuntime({
      storage: requestStorageOf(owner),
      toast: (text) => showGlobalToast(text, 'info'),
      onPublished: (role) => emitCrossPlatformEvent('kb-edit:published', { role }),
    });
    byOwner.set(owner, runtime);
  }
  return runtime;
}

/** Returns the runtime and the highlights for the owner of the knowledge base, by default the user. */
export function useEditRuntime(ownerUserId: string | null | undefined) {
  const userId = useAuthContext((state) => state.authData?.userId ?? '');
  const owner = ownerUserId || userId;
  const runtime = runtimeOf(useKnowledgeBaseStore(), owner);
  const highlights = useMemo(() => createPageHighlights(owner), [owner]);
  useEffect(() => () => runtime.leavePage(), [runtime]);
  useEffect(() => () => highlights.dispose(), [highlights]);
  return { runtime, highlights };
}

/** Reloads the visible page after the assistant may have changed it. */
export function useReloadOnPublished(page: KbEditedPage, visibleRole: EditRole): void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  useCrossPlatformEvent('kb-edit:published', ({ role }) => {
    // The wiki's conversation may name a document that it has changed together with the wiki.
    if (role !== visibleRole && visibleRole !== 'wiki') return;
    clearTimeout(timer.current);
    timer.current = setTimeout(() => page.refresh(), REFRESH_DEBOUNCE_MS);
  });
}
