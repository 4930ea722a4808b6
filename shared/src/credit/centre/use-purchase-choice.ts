import { useState } from 'react';
import { defineRestorableState } from '@/platform/restorable-state';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { Purchase } from '../payment/api';
import { useCreditStore } from '../store';

interface Choice {
  purchase: Purchase;
  amount: number;
}
const useSavedChoice = defineRestorableState<Choice>();

/** Calls back if the user leaves the agreement for a page other than the previous one. */
function onLeaveElsewhere(discard: () => void): void {
  const from = navigation.getCurrentRoute();
  const stop = subscribeRoute(() => {
    if (navigation.isCurrentRoute(NAVIGATION_ROUTES.PAID_AGGREMENT)) return;
    stop();
    if (navigation.getCurrentRoute() !== from) discard();
  });
}

/** The purchase to be paid. It is restored when the user returns from the agreement. */
export function usePurchaseChoice() {
  const { restored, save } = useSavedChoice(useCreditStore());
  const [choice, setChoice] = useState(restored ?? null);
  const saveChoice = () => {
    if (choice) onLeaveElsewhere(save(choice));
  };
  return { choice, setChoice, saveChoice };
}
