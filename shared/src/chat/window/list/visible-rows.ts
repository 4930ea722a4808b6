import { createStore, type StoreApi } from 'zustand/vanilla';

/** Ids of the visible messages. A store, so that scrolling renders only the outline. */
export type VisibleRows = StoreApi<{ ids: ReadonlySet<string> }>;
export const createVisibleRows = (): VisibleRows => createStore(() => ({ ids: new Set<string>() }));
