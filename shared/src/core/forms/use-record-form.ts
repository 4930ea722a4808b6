import { useState } from 'react';
import { createStore, useStore } from 'zustand';
import type { RecordForm } from './record-form';

/** The form of a dialog, which exists as long as its component. Returns its state and the handle for `record-form.ts`. */
export function useRecordForm<Values extends object>(initialize: () => RecordForm<Values>) {
  const [{ store, handle }] = useState(() => {
    const created = createStore(initialize);
    const change = (fields: Partial<RecordForm<Values>>) => created.setState(fields);
    return { store: created, handle: { read: created.getState, change } };
  });
  return [useStore(store), handle] as const;
}
