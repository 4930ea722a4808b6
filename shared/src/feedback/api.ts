import { apiCall, jsonRequest, readBody, readList, type ApiResult } from '@/core/http';
import { isOutcomeUnknown } from '@/core/http/lost-response';
import { KEPT_MS, unansweredRequests } from '@/core/http/unanswered-requests';

/** A short rating inside a screen. The service decides for each scene whether to ask for it. */
interface ProductFeedback {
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

/** Feedback from the feedback dialog, which is always available ("resident"), unlike the questions inside screens. */
interface ResidentFeedback {
  type: string;
  description: string;
  contact?: string | undefined;
}

interface FeedbackEligibility {
  scene: string;
  canShow: boolean;
  reason?: string;
}

type Body = Record<string, unknown>;

/** The `data` of a body, or the body itself. */
const unwrapFeedbackData = (body: Body): Body => (body['data'] as Body | null | undefined) ?? body;

const post = (path: string, body: object): Promise<ApiResult> =>
  apiCall(`/feedbacks/${path}`, jsonRequest('POST', body));

/** Sends feedback. If its response was lost, the same feedback is sent again with the same token, so that it counts once. */
async function submit(path: string, feedback: object): Promise<ApiResult> {
  const [request] = unansweredRequests.begin(`feedback ${path}`, [JSON.stringify(feedback)], { ms: KEPT_MS });
  const token = request?.token ?? '';
  const response = await post(`${path}?client_token=${token}`, feedback);
  if (!isOutcomeUnknown(response)) unansweredRequests.forget(token);
  return response;
}

/** Whether each scene may ask for feedback now. */
export const getFeedbackEligibility = async (
  scenes: readonly string[],
): Promise<ApiResult<{ items: FeedbackEligibility[] }>> =>
  readList(await apiCall<Body>('/feedbacks/eligibility', {}, { scenes: scenes.join(',') }), (body) => ({
    items: unwrapFeedbackData(body)['scenes'] as FeedbackEligibility[] | undefined,
  }));

export const submitProductFeedback = (feedback: ProductFeedback): Promise<ApiResult> =>
  submit('product', feedback);

export const getProductFeedbackStatus = async (
  scene: string,
  subjectId: string,
): Promise<ApiResult<{ submitted: boolean; id: number | null }>> =>
  readBody(await apiCall<Body>('/feedbacks/product/status', {}, { scene, subject_id: subjectId }), (body) => {
    const { submitted, id } = unwrapFeedbackData(body);
    return { submitted: submitted === true, id: typeof id === 'number' ? id : null };
  });

export const markFeedbackShown = (scene: string): void => void post('product/shown', { scene });
export const markFeedbackDismissed = (scene: string): void => void post('product/dismiss', { scene });

export const submitResidentFeedback = (entry: ResidentFeedback): Promise<ApiResult> => submit('entry', entry);
