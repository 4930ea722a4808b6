import { Suspense, useState, type ReactNode } from 'react';
import { useNavigationContext } from '@/navigation/navigation-context';
import { lazyPart } from '@/platform/lazy-part';
import { TourContext, NO_TOUR } from '@/conversation/tour';
import { hasUnfinishedTour } from './unfinished';

// A tour that cannot be fetched must not cost anybody the chat.
const nobody = () => null;
const Guide = lazyPart(() =>
  import('./Guide').then(
    (module) => module.Guide,
    () => nobody,
  ),
);

/** Encloses the chat page; whoever has seen the tour loads nothing of it. */
export function ChatOnboardingWalkitShell({ children }: { children: ReactNode }) {
  const isNewcomer = useNavigationContext(
    ({ userInfo }) => Boolean(userInfo?.phone) && !userInfo?.first_accessed,
  );
  const [isLed, setLed] = useState(hasUnfinishedTour);
  const [tour, setTour] = useState(NO_TOUR);
  // It counts as seen from its first step on, and goes on all the same.
  if (isNewcomer && !isLed) setLed(true);
  return (
    <TourContext value={tour}>
      {children}
      {isLed ? (
        <Suspense>
          <Guide onChange={setTour} />
        </Suspense>
      ) : null}
    </TourContext>
  );
}
