import { useState } from 'react';
import { createStore, useStore, type StoreApi } from 'zustand';
import type { RecordForm } from './record-form';

function createForm<Values extends object>(initialize: () => RecordForm<Values>) {
  const store: StoreApi<RecordForm<Values>> = createStore(initialize);
  const change = (fields: Partial<RecordForm<Values>>) => store.setState(fields);
  return { store, read: store.getState, change };
}
export type DialogForm<Values extends object> = ReturnType<typeof createForm<Values>>;

/**
 * The form of a dialog. Returns its state and the handle for `record-form.ts`.
 * @param existing the form of an earlier opening that is still being saved, to continue with
 */
export function useRecordForm<Values extends object>(
  initialize: () => RecordForm<Values>,
  existing?: DialogForm<Values>,
) {
  const [form] = useState(() => existing ?? createForm(initialize));
  return [useStore(form.store), form] as const;
}
