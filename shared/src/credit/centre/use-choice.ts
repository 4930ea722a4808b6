import { useEffect, useState } from 'react';
import type { Purchase } from '../payment/api';
import { useCreditStore } from '../store';

interface Choice {
  purchase: Purchase;
  amount: number;
}
const left = new WeakMap<object, Choice>();

/** What is about to be paid for. Whoever goes to read the agreement finds it again on the way back. */
export function useChoice() {
  const store = useCreditStore();
  const [choice, setChoice] = useState(() => left.get(store) ?? null);
  useEffect(() => void left.delete(store), [store]);
  const keepChoice = () => {
    if (choice) left.set(store, choice);
  };
  return { choice, setChoice, keepChoice };
}
