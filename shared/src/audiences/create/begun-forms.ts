import { useEffect } from 'react';
import { createStore, useStore, type StoreApi } from 'zustand';
import { useAgentStore } from '@/agents/store';
import { useAuthContext } from '@/core/auth';
import { keepEntries } from '@/core/storage/kept-entries';
import { EMPTY_FORM, type AudienceForm } from './audience-form';

/** By the audience that is copied, and `new`. Nothing until it is known what the device holds. */
type Forms = Readonly<Record<string, AudienceForm>> | null;

const begun = new WeakMap<object, StoreApi<Forms>>();
const onDevice = new WeakSet<StoreApi<Forms>>();

/** The unfinished forms of a user. They outlive a look elsewhere and a restart; null while they are being looked up. */
export function useBegunForms() {
  const session = useAgentStore();
  const userId = useAuthContext(({ authData }) => authData?.userId);
  let store = begun.get(session);
  if (!store) begun.set(session, (store = createStore<Forms>(() => null)));
  const forms = store;
  useEffect(() => {
    if (!userId || onDevice.has(forms)) return;
    onDevice.add(forms);
    keepEntries<AudienceForm>({
      prefix: `audience_${userId}_`,
      restore: (found) => forms.setState(found, true),
      read: () => forms.getState() ?? {},
      subscribe: forms.subscribe,
    });
  }, [forms, userId]);
  const isKnown = useStore(forms, (known) => known !== null);
  return isKnown ? forms : null;
}
export type BegunForms = NonNullable<ReturnType<typeof useBegunForms>>;

const nameOf = (copyId: number | undefined): string => String(copyId ?? 'new');

export function readBegun(forms: BegunForms, copyId: number | undefined): AudienceForm | undefined {
  const form = forms.getState()?.[nameOf(copyId)];
  // An older version may have kept fewer fields.
  return form && { ...EMPTY_FORM, ...form };
}
/** Without a form it is forgotten. */
export function keepBegun(forms: BegunForms, copyId: number | undefined, form?: AudienceForm): void {
  const { [nameOf(copyId)]: _, ...others } = forms.getState() ?? {};
  forms.setState(form ? { ...others, [nameOf(copyId)]: form } : others, true);
}
