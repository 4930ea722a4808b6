import { getFeedbackEligibility } from './api';

/** Whether the service allows a scene to ask for feedback now; false on errors. */
export async function canAskForFeedback(scene: string): Promise<boolean> {
  const response = await getFeedbackEligibility([scene]);
  return (
    response.error === undefined && response.data.items.some((item) => item.scene === scene && item.canShow)
  );
}
