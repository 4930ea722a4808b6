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
const useLeftChoice = defineRestorableState<Choice>();

/** Calls back when the user leaves the agreement for another page than the one he came from. */
function onOtherWay(forget: () => void): void {
  const from = navigation.getCurrentRoute();
  const stop = subscribeRoute(() => {
    if (navigation.isCurrentRoute(NAVIGATION_ROUTES.PAID_AGGREMENT)) return;
    stop();
    if (navigation.getCurrentRoute() !== from) forget();
  });
}

/** What is about to be paid for. It is there again on the way back from the agreement. */
export function useChoice() {
  const { restored, save } = useLeftChoice(useCreditStore());
  const [choice, setChoice] = useState(restored ?? null);
  const keepChoice = () => {
    if (choice) onOtherWay(save(choice));
  };
  return { choice, setChoice, keepChoice };
}
