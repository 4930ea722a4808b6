import { createdResponse, HttpError, routes, type Call } from '../core';
import type { Feedback } from './records';
import { dismissedScenes, feedbacks } from './seed';

function saveFeedback(call: Call, kind: Feedback['kind']) {
  const token = call.query.get('client_token') ?? '';
  const all = call.world.get(feedbacks);
  // A repeated request after a lost response must not create a second feedback.
  const existing = token && all.find((feedback) => feedback.user_id === call.me && feedback.token === token);
  if (existing) return { data: { id: existing.id, submitted: true } };
  const feedback: Feedback = {
    id: call.world.nextId('feedback'),
    user_id: call.me,
    token,
    kind,
    scene: call.text('scene'),
    subject_id: call.text('subject_id') || call.text('message_id') || call.text('file_id'),
    body: call.body,
    created_at: call.world.time(),
  };
  all.push(feedback);
  return createdResponse({ data: { id: feedback.id, submitted: true } });
}

export default routes((on) => {
  on.get('/feedbacks/eligibility', (call) => {
    const dismissed = call.world.get(dismissedScenes);
    const scenes = call.list('scenes').map((scene) => {
      const canShow = !dismissed.includes(`${call.me} ${scene}`);
      return { scene, canShow, reason: canShow ? 'ok' : 'cooldown' };
    });
    return { data: { scenes } };
  });
  on.post('/feedbacks/product', (call) => saveFeedback(call, 'product'));
  on.post('/feedbacks/entry', (call) => {
    if (call.text('description').length < 5) throw new HttpError(400, '请至少写 5 个字，方便我们定位问题');
    return saveFeedback(call, 'entry');
  });
  // The client accepts only status 200 here, not 201.
  on.post('/feedbacks/message', (call) => {
    saveFeedback(call, 'message');
    return { success: true };
  });
  on.post('/feedbacks/file', (call) => saveFeedback(call, 'file'));
  on.get('/feedbacks/product/status', (call) => {
    const feedback = call.world
      .get(feedbacks)
      .find(
        ({ user_id, scene, subject_id }) =>
          user_id === call.me &&
          scene === call.query.get('scene') &&
          subject_id === call.query.get('subject_id'),
      );
    return { data: { submitted: Boolean(feedback), id: feedback?.id ?? null } };
  });
  on.post('/feedbacks/product/shown', () => ({ success: true }));
  on.post('/feedbacks/product/dismiss', (call) => {
    call.world.get(dismissedScenes).push(`${call.me} ${call.text('scene')}`);
    return { success: true };
  });
});
