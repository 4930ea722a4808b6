import { useState } from 'react';
import { createStore, useStore } from 'zustand';
import { offerNewest } from '@/agents/state/offer-newest';
import { applyEdits, editsOf, type Edits } from '@/core/forms/edits';

interface EditedForm<Values> {
  form: Values;
  /** The stored values, as last read or saved. */
  saved: Values;
}

function createEditedForm<Values extends object>(initial: Values | null) {
  const store = createStore(() => ({ current: initial && { form: initial, saved: initial } }));
  const update = (change: (current: EditedForm<Values>) => Partial<EditedForm<Values>>) =>
    store.setState(({ current }) => ({ current: current && { ...current, ...change(current) } }));
  const findEdits = (): Edits<Values> | undefined => {
    const { current } = store.getState();
    return current ? editsOf(current.form, current.saved) : undefined;
  };
  return {
    store,
    findEdits,
    change: (change: (form: Values) => Values) => update(({ form }) => ({ form: change(form) })),
    markSaved: (saved: Values) => update(() => ({ saved })),
    /**
     * Shows the newest values with the user's edits. Where both have changed a field, offers the other value and returns
     * true.
     */
    receive(saved: Values, edits = findEdits()): boolean {
      const form = applyEdits(saved, edits);
      store.setState({ current: { form, saved } });
      return offerNewest(form, applyEdits(saved, edits, true), (replace) =>
        update((current) => ({ form: replace(current.form) })),
      );
    },
  };
}

/** A form whose record other devices change too. */
export function useEditedForm<Values extends object>(initialize: () => Values | null) {
  const [edited] = useState(() => createEditedForm(initialize()));
  return [useStore(edited.store).current, edited] as const;
}
