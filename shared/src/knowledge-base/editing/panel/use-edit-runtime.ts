import { useEffect, useEffectEvent, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import type { PublishedFrame } from '../journal/frames';
import type { EditPanelProps } from '../props';
import { createPageHighlights, type PageHighlights } from '../quotes/page-highlights';
import { roleOfRoute } from '../roles';
import { createEditRuntime, type EditRuntime } from '../runtime/create-edit-runtime';
import { requestStorageOf } from '../storage';

/** Publications in quick succession reload the page once. */
const REFRESH_DEBOUNCE_MS = 200;

export interface Editing {
  runtime: EditRuntime;
  highlights: PageHighlights;
}

/** Creates the runtime and the highlights for the owner of the knowledge base; null on the first render. */
export function useEditRuntime(props: EditPanelProps): Editing | null {
  const userId = useAuthContext((state) => state.authData?.userId ?? '');
  const owner = props.ownerUserId || userId;
  const [editing, setEditing] = useState<Editing | null>(null);

  const toast = useEffectEvent((text: string) => props.onToast(text));
  const refresh = useEffectEvent(() => props.page.refresh());
  const visibleRole = useEffectEvent(() => roleOfRoute(props.route, props.overview)?.role);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const runtime = createEditRuntime({
      storage: requestStorageOf(owner),
      toast: (text) => toast(text),
      onPublished: ({ role, kind }: PublishedFrame) => {
        // `kind` names a changed business document, which is a role of its own.
        const changedRole = kind ?? role;
        if (changedRole && changedRole !== visibleRole()) return;
        clearTimeout(timer);
        timer = setTimeout(() => refresh(), REFRESH_DEBOUNCE_MS);
      },
    });
    const highlights = createPageHighlights(owner);
    setEditing({ runtime, highlights });
    return () => {
      clearTimeout(timer);
      runtime.dispose();
      highlights.dispose();
    };
  }, [owner]);
  return editing;
}
