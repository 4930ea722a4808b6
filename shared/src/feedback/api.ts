import { apiCall, readBody, readList, sendChange, type ApiResult } from '@/core/http';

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

/** Whether each scene may ask for feedback now. */
export const getFeedbackEligibility = async (
  scenes: readonly string[],
): Promise<ApiResult<{ items: FeedbackEligibility[] }>> =>
  readList(await apiCall<Body>('/feedbacks/eligibility', {}, { scenes: scenes.join(',') }), (body) => ({
    items: unwrapFeedbackData(body)['scenes'] as FeedbackEligibility[] | undefined,
  }));

export const submitProductFeedback = (feedback: ProductFeedback): Promise<ApiResult> =>
  sendChange('POST', '/feedbacks/product', feedback, 'once');

export const getProductFeedbackStatus = async (
  scene: string,
  subjectId: string,
): Promise<ApiResult<{ submitted: boolean; id: number | null }>> =>
  readBody(await apiCall<Body>('/feedbacks/product/status', {}, { scene, subject_id: subjectId }), (body) => {
    const { submitted, id } = unwrapFeedbackData(body);
    return { submitted: submitted === true, id: typeof id === 'number' ? id : null };
  });

export const markFeedbackShown = (scene: string): void =>
  void sendChange('POST', '/feedbacks/product/shown', { scene }, 'bestEffort');
export const markFeedbackDismissed = (scene: string): void =>
  void sendChange('POST', '/feedbacks/product/dismiss', { scene }, 'bestEffort');

export const submitResidentFeedback = (entry: ResidentFeedback): Promise<ApiResult> =>
  sendChange('POST', '/feedbacks/entry', entry, 'once');
