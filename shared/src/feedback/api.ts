import { apiCall, jsonRequest, type ApiResult } from '@/core/http';

/** A short rating that the client asks for in place. The service decides per scene whether it may ask. */
export interface ProductFeedback {
  source: string;
  scene: string;
  subject_type?: string | undefined;
  subject_id?: string | undefined;
  rating: number;
  tags: readonly string[];
  content?: string | undefined;
  kb_used: boolean;
  context?: Record<string, unknown> | undefined;
}

/** What the user writes of their own accord. */
export interface ResidentFeedback {
  type: string;
  description: string;
  contact?: string | undefined;
}

export interface FeedbackEligibility {
  scene: string;
  canShow: boolean;
  reason?: string;
}

type Body = Record<string, unknown>;
const isRecord = (value: unknown): value is Body => typeof value === 'object' && value !== null;
const isTaken = ({ status }: ApiResult): boolean => status === 200 || status === 201;

/** The body, or the `data` inside it. */
function unwrapFeedbackData({ data }: ApiResult): Body | null {
  const body = isRecord(data) && 'data' in data ? data['data'] : data;
  return isRecord(body) ? body : null;
}

const post = (path: string, body: object): Promise<ApiResult> =>
  apiCall(`/feedbacks/${path}`, jsonRequest('POST', body));

/** Which of the scenes may ask now. A failed question counts as no. */
export async function getFeedbackEligibility(scenes: readonly string[]): Promise<FeedbackEligibility[]> {
  const result = await apiCall('/feedbacks/eligibility', {}, { scenes: scenes.join(',') });
  const body = result.status === 200 ? unwrapFeedbackData(result) : null;
  if (!body) return scenes.map((scene) => ({ scene, canShow: false, reason: 'api_error' }));
  return Array.isArray(body['scenes']) ? (body['scenes'] as FeedbackEligibility[]) : [];
}

export const mayAskForFeedback = async (scene: string): Promise<boolean> =>
  (await getFeedbackEligibility([scene])).some((item) => item.scene === scene && item.canShow);

/** Nothing when the service has not taken it. */
export async function submitProductFeedback(feedback: ProductFeedback): Promise<Body | null> {
  const result = await post('product', feedback);
  return isTaken(result) ? unwrapFeedbackData(result) : null;
}

export async function getProductFeedbackStatus(
  scene: string,
  subjectId: string,
): Promise<{ submitted: boolean; id: number | null }> {
  const body = unwrapFeedbackData(
    await apiCall('/feedbacks/product/status', {}, { scene, subject_id: subjectId }),
  );
  const id = body?.['id'];
  return { submitted: body?.['submitted'] === true, id: typeof id === 'number' ? id : null };
}

export const markFeedbackShown = (scene: string): void => void post('product/shown', { scene });
export const markFeedbackDismissed = (scene: string): void => void post('product/dismiss', { scene });

/** True when the service has taken it. */
export const submitResidentFeedback = async (entry: ResidentFeedback): Promise<boolean> =>
  isTaken(await post('entry', entry));
