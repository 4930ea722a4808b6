import { getFeedbackEligibility } from './api';

/** Whether the service lets a scene ask now. Who cannot be asked is not pestered. */
export async function mayAskForFeedback(scene: string): Promise<boolean> {
  const answer = await getFeedbackEligibility([scene]);
  return answer.error === undefined && answer.data.items.some((item) => item.scene === scene && item.canShow);
}
