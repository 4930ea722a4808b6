import { useEffect, useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useKnowledgeBaseStore } from '../../store';
import { createPageHighlights } from '../quotes/page-highlights';
import { createEditRuntime, type EditRuntime } from '../runtime/create-edit-runtime';
import { requestStorageOf } from '../storage';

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
