import { Suspense, useState, type ReactNode } from 'react';
import { useNavigationContext } from '@/navigation/navigation-context';
import { lazyPart } from '@/platform/lazy-part';
import { TourContext, NO_TOUR } from '@/conversation/tour';
import { hasUnfinishedTour } from './unfinished';

// If the tour fails to load, the chat must still work.
const renderNothing = () => null;
const Guide = lazyPart(() =>
  import('./Guide').then(
    (module) => module.Guide,
    () => renderNothing,
  ),
);

/** Wraps the chat page with the first-use tour; loads its code only for users who have not seen it. */
export function ChatOnboardingWalkitShell({ children }: { children: ReactNode }) {
  const isNewcomer = useNavigationContext(
    ({ userInfo }) => Boolean(userInfo?.phone) && !userInfo?.first_accessed,
  );
  const [isTourLoaded, setTourLoaded] = useState(hasUnfinishedTour);
  const [tour, setTour] = useState(NO_TOUR);
  // The user record counts the tour as seen from its first step on, so `isTourLoaded` keeps it running.
  if (isNewcomer && !isTourLoaded) setTourLoaded(true);
  return (
    <TourContext value={tour}>
      {children}
      {isTourLoaded ? (
        <Suspense>
          <Guide onChange={setTour} />
        </Suspense>
      ) : null}
    </TourContext>
  );
}
