import { useEffect } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { keepEntries } from '@/core/storage/kept-entries';
import { defineKept } from '../store/kept';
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

const useFormsInMemory = defineKept<EditForm>();
const onDevice = new WeakSet<StoreApi<Forms>>();

/**
 * Forms with something typed in them, by company, until they are saved or cancelled: their screens come and go, and a restart
 * leaves them on the device.
 */
export function useForms(): StoreApi<Forms> {
  const forms = useFormsInMemory();
  const userId = useAuthContext(({ authData }) => authData?.userId);
  useEffect(() => {
    if (!userId || onDevice.has(forms)) return;
    onDevice.add(forms);
    keepEntries<Pick<EditForm, 'first' | 'now'>>({
      prefix: `company_${userId}_`,
      restore: (found) =>
        forms.setState((typed) => ({
          ...Object.fromEntries(
            Object.entries(found).map(([id, { first, now }]) => [
              id,
              { first, now, errors: {}, isSaving: false },
            ]),
          ),
          ...typed,
        })),
      read: () =>
        Object.fromEntries(
          Object.entries(forms.getState()).flatMap(([id, form]) =>
            form && form.now !== form.first ? [[id, { first: form.first, now: form.now }] as const] : [],
          ),
        ),
      subscribe: forms.subscribe,
    });
  }, [forms, userId]);
  return forms;
}
