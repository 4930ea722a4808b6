import { createStore } from 'zustand';
import { createCheckRequests } from './check-requests';
import { createPendingChats } from './pending-chats';
import { createCardFlow } from './card-flow';
import { createRecordsAndQueue } from './records-and-queue';
import { createIntake } from './intake';
import { adoptOlderSubmissions } from './older-submissions';
import { createSubmission } from './submission';
import type { Checks, SliceContext, PageDependencies } from './types';

export function createChecks(dependencies: PageDependencies) {
  adoptOlderSubmissions();
  let isMounted = true;
  const store = createStore<Checks>((set, get) => {
    const context: SliceContext = { get, set, dependencies, isMounted: () => isMounted };
    return {
      ...createRecordsAndQueue(context),
      ...createPendingChats(context),
      ...createIntake(context),
      ...createCheckRequests(context),
      ...createSubmission(context),
      ...createCardFlow(context),
    };
  });
  return {
    store,
    /** Loads the data and keeps it up to date until the returned function is called. */
    start() {
      isMounted = true;
      const stop = store.getState().start(store);
      return () => {
        isMounted = false;
        stop();
      };
    },
  };
}
