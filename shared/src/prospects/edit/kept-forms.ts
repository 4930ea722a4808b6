import { useEffect } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext, useAuthStore, type AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { defineEntityStore } from '../store/entity-store';
import type { EditErrors } from './check';
import type { CompanyDrafts } from './draft';

export interface EditForm {
  /** As first shown; what differs from it was changed by the user. */
  first: CompanyDrafts;
  now: CompanyDrafts;
  errors: EditErrors;
  banner?: string | undefined;
  isSaving: boolean;
}
type Forms = Readonly<Record<string, EditForm | undefined>>;

type Typed = Pick<EditForm, 'first' | 'now'>;
const formOf = ({ first, now }: Typed): EditForm => ({ first, now, errors: {}, isSaving: false });

const useFormsInMemory = defineEntityStore<EditForm>();
const onDevice = new WeakSet<StoreApi<Forms>>();

function keepForms(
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
          form && form.now !== form.first ? [[id, { first: form.first, now: form.now }] as const] : [],
        ),
      ),
    subscribe,
    onRemoteChange: (id, form) => setState({ [id]: form && formOf(form) }),
    isSending: () => Object.values(getState()).some((form) => form?.isSaving),
  });
}

/**
 * Forms with something typed in them, by company, until they are saved or cancelled: their screens come and go, and a restart
 * leaves them on the device.
 */
export function useForms(): StoreApi<Forms> {
  const forms = useFormsInMemory();
  const auth = useAuthStore();
  const isUser = useAuthContext(({ authData }) => Boolean(authData));
  useEffect(() => {
    if (!isUser || onDevice.has(forms)) return;
    onDevice.add(forms);
    keepForms(forms, auth);
  }, [forms, auth, isUser]);
  return forms;
}
