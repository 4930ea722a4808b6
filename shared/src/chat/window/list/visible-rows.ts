import { createStore, type StoreApi } from 'zustand/vanilla';

/** Ids of the messages on screen; outside React, so that scrolling redraws the outline alone. */
export type VisibleRows = StoreApi<{ ids: ReadonlySet<string> }>;
export const createVisibleRows = (): VisibleRows => createStore(() => ({ ids: new Set<string>() }));
