import { useState } from 'react';
import { defineLeftBehind } from '@/platform/left-behind';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { Purchase } from '../payment/api';
import { useCreditStore } from '../store';

interface Choice {
  purchase: Purchase;
  amount: number;
}
const useLeftChoice = defineLeftBehind<Choice>();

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
  const { before, leave } = useLeftChoice(useCreditStore());
  const [choice, setChoice] = useState(before ?? null);
  const keepChoice = () => {
    if (choice) onOtherWay(leave(choice));
  };
  return { choice, setChoice, keepChoice };
}
