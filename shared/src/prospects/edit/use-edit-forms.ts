import { useEffect } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext, useAuthStore, type AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { isSame } from '@/platform/rebase';
import { defineEntityStore } from '../store/entity-store';
import type { EditErrors } from './check';
import type { Typed } from './rebase-form';

export interface EditForm extends Typed {
  errors: EditErrors;
  banner?: string | undefined;
  isSaving: boolean;
}
type Forms = Readonly<Record<string, EditForm | undefined>>;

const formOf = ({ first, now }: Typed): EditForm => ({ first, now, errors: {}, isSaving: false });

const useFormsInMemory = defineEntityStore<EditForm>();
const persisted = new WeakSet<StoreApi<Forms>>();

function persistForms(
  { getState, setState, subscribe }: StoreApi<Forms>,
  auth: StoreApi<AuthContextValue>,
): void {
  persistUserDrafts<Typed>(auth, 'company', {
    restore: (found) =>
      setState((typed) => ({
        ...Object.fromEntries(Object.entries(found).map(([id, form]) => [id, formOf(form)])),
        ...typed,
      })),
    read: () =>
      Object.fromEntries(
        Object.entries(getState()).flatMap(([id, form]) =>
          form && !isSame(form.now, form.first) ? [[id, { first: form.first, now: form.now }] as const] : [],
        ),
      ),
    subscribe,
    onRemoteChange: (id, form) => setState({ [id]: form && formOf(form) }),
    isSending: () => Object.values(getState()).some((form) => form?.isSaving),
  });
}

/**
 * Forms with unsaved input, by company id. They survive closed screens and restarts until they are saved or
 * cancelled.
 */
export function useEditForms(): StoreApi<Forms> {
  const forms = useFormsInMemory();
  const auth = useAuthStore();
  const isUser = useAuthContext(({ authData }) => Boolean(authData));
  useEffect(() => {
    if (!isUser || persisted.has(forms)) return;
    persisted.add(forms);
    persistForms(forms, auth);
  }, [forms, auth, isUser]);
  return forms;
}
