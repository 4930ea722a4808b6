import { useState } from 'react';
import { defineLeftBehind } from '@/platform/left-behind';
import type { Purchase } from '../payment/api';
import { useCreditStore } from '../store';

interface Choice {
  purchase: Purchase;
  amount: number;
}
const useLeftChoice = defineLeftBehind<Choice>();

/** What is about to be paid for. Whoever goes to read the agreement finds it again on the way back. */
export function useChoice() {
  const { before, leave } = useLeftChoice(useCreditStore());
  const [choice, setChoice] = useState(before ?? null);
  const keepChoice = () => {
    if (choice) leave(choice);
  };
  return { choice, setChoice, keepChoice };
}
