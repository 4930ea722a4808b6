import { createStore } from 'zustand';
import { createAsking } from './asking';
import { createAwaited } from './awaited';
import { createCardFlow } from './card-flow';
import { createFollowing } from './following';
import { createIntake } from './intake';
import { createSubmission } from './submission';
import type { Checks, Part, Surroundings } from './types';

export function createChecks(around: Surroundings, text = '') {
  let isShown = true;
  const store = createStore<Checks>((set, get) => {
    const part: Part = { get, set, around, isShown: () => isShown };
    return {
      ...createFollowing(part),
      ...createAwaited(part),
      ...createIntake(part, text),
      ...createAsking(part),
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
