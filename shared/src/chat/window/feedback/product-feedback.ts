import { apiCall, jsonRequest, type ApiResult } from '@/core/http';

/** A short rating that the client asks for in place. The service decides per scene whether it may ask. */
export interface ProductFeedback {
  source: string;
  scene: string;
  subject_type?: string;
  subject_id?: string;
  rating: number;
  tags: string[];
  content?: string;
  kb_used: boolean;
  context?: Record<string, unknown>;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/** The body, or the `data` inside it. */
function bodyOf({ data }: ApiResult): Record<string, unknown> | null {
  const body = isRecord(data) && data['data'] !== undefined ? data['data'] : data;
  return isRecord(body) ? body : null;
}

/** A failed question counts as no. */
export async function mayAskForFeedback(scene: string): Promise<boolean> {
  const result = await apiCall('/feedbacks/eligibility', {}, { scenes: scene });
  const scenes = result.status === 200 ? bodyOf(result)?.['scenes'] : null;
  if (!Array.isArray(scenes)) return false;
  return scenes.some((item) => isRecord(item) && item['scene'] === scene && item['canShow'] === true);
}

export async function hasGivenFeedback(scene: string, subjectId: string): Promise<boolean> {
  const result = await apiCall('/feedbacks/product/status', {}, { scene, subject_id: subjectId });
  return bodyOf(result)?.['submitted'] === true;
}

export const markFeedbackShown = (scene: string): void =>
  void apiCall('/feedbacks/product/shown', jsonRequest('POST', { scene }));
export const markFeedbackDismissed = (scene: string): void =>
  void apiCall('/feedbacks/product/dismiss', jsonRequest('POST', { scene }));

/** True when the service has taken it. */
export async function submitProductFeedback(feedback: ProductFeedback): Promise<boolean> {
  const result = await apiCall('/feedbacks/product', jsonRequest('POST', feedback));
  return (result.status === 200 || result.status === 201) && bodyOf(result) !== null;
}
