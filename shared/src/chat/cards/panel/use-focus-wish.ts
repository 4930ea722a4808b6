import { useEffect, useState } from 'react';

export interface FocusWish {
  /** Something opens now. */
  note(): void;
  /** Whether the user pressed for what opened last; says so once. */
  take(): boolean;
}

/** Where the user has pressed for a result, the keyboard goes on in it; answers open results too, while he writes. */
export function useFocusWish(): FocusWish {
  const [wish] = useState(() => {
    let isPressing = false;
    let isWanted = false;
    const press = () => {
      isPressing = true;
      setTimeout(() => (isPressing = false));
    };
    return {
      watch() {
        document.addEventListener('click', press, true);
        return () => document.removeEventListener('click', press, true);
      },
      note: () => void (isWanted = isPressing),
      take() {
        const wasWanted = isWanted;
        isWanted = false;
        return wasWanted;
      },
    };
  });
  useEffect(() => wish.watch(), [wish]);
  return wish;
}
