import { createStore, type StoreApi } from 'zustand';
import type { CustomerContextValue } from '@/prospects/store/store';
import { createAwaited, type Awaited } from './awaited';
import { createCardFlow, type CardFlow } from './card-flow';
import { createFollowing, type Following } from './following';
import { createIntake, type Intake } from './intake';
import { createSubmission, type Submission } from './submission';

/** All that the page of background checks knows while it is shown; leaving it forgets everything. */
export type Checks = Following & Awaited & Intake & Submission & CardFlow;

/** What the page does for its store. */
export interface Surroundings {
  userId: () => string | null;
  /** Companies of the pool are ticked there. */
  prospects: StoreApi<CustomerContextValue>;
  openConversation: (chatId: number, label: string) => void;
  closeReport: (reportKey: string) => void;
}

export interface Part {
  get: () => Checks;
  set: StoreApi<Checks>['setState'];
  around: Surroundings;
  /** False once the page has gone. */
  isShown: () => boolean;
}

export function createChecks(around: Surroundings, text = '') {
  let isShown = true;
  const store = createStore<Checks>((set, get) => {
    const part: Part = { get, set, around, isShown: () => isShown };
    return {
      ...createFollowing(part),
      ...createAwaited(part),
      ...createIntake(part, text),
      ...createSubmission(part),
      ...createCardFlow(part),
    };
  });
  return {
    store,
    /** Reads what is there and keeps up with it; gives the way to stop. */
    start() {
      isShown = true;
      const stop = store.getState().follow(store);
      return () => {
        isShown = false;
        stop();
      };
    },
  };
}
