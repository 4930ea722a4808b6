import { ACCOUNTS } from '../account/seed';
import { codedBody, createdResponse, HttpError } from '../core/responses';
import type { Call } from '../core/call';
import { DAY } from '../core/clock';
import { findOr404, newestBy, pageOf, remove } from '../core/resource';
import { routes } from '../core/router';
import { documentText } from './documents';
import type { Feedback } from './records';
import {
  dismissedScenes,
  favorites,
  feedbacks,
  inbox,
  pointsNotices,
  preferences,
  systemNotices,
  versions,
} from './seed';

const messages = (call: Call) => call.world.get(inbox).filter((message) => message.user_id === call.me);

function saveFeedback(call: Call, kind: Feedback['kind']) {
  const feedback: Feedback = {
    id: call.world.nextId('feedback'),
    user_id: call.me,
    kind,
    scene: call.text('scene'),
    subject_id: call.text('subject_id') || call.text('message_id') || call.text('file_id'),
    body: call.body,
    created_at: call.world.time(),
  };
  call.world.get(feedbacks).push(feedback);
  return createdResponse({ data: { id: feedback.id, submitted: true } });
}

export default routes((on) => {
  on.open.post('/event-tracking', () => ({ success: true }));
  on.open.post('/site-journey/events', () => ({ signup_recorded: false }));
  on.open.get('/documentation', (call) => {
    const content = documentText(call.query.get('key') ?? '');
    if (!content) throw new HttpError(404, '文档不存在');
    return { data: { content } };
  });
  on.open.get('/app-version', (call) => {
    const { items, ...figures } = pageOf(call, call.world.get(versions), 100);
    return { data: { items, ...figures } };
  });

  on.get('/notification', (call) => {
    const notice = call.world.get(systemNotices).at(-1);
    if (!notice) return { notification: null };
    const { read_by, ...shown } = notice;
    // A page of this web site; the client only opens absolute addresses.
    const button_url = shown.button_url && call.base + shown.button_url;
    return { notification: { ...shown, button_url, is_read: read_by.includes(call.me) } };
  });
  on.post('/notification/:id/read', (call) => {
    const { read_by } = findOr404(call.world.get(systemNotices), call.params['id']);
    if (!read_by.includes(call.me)) read_by.push(call.me);
    return { success: true };
  });

  on.get('/inbox/messages', (call) => {
    const all = messages(call).toSorted(newestBy('created_at'));
    const unread = all.filter((message) => !message.is_read);
    const filtered = { unread, read: all.filter((message) => message.is_read) }[
      call.query.get('status') ?? ''
    ];
    return {
      data: {
        ...pageOf(call, filtered ?? all),
        unread_count: unread.length,
        unnotified_items: unread.filter((message) => !message.notified),
      },
    };
  });
  on.post('/inbox/messages/mark-read', (call) => {
    const ids = call.list('ids');
    const selectedMessages = messages(call).filter(
      (message) => !message.is_read && (call.flag('all_unread') || ids.includes(String(message.id))),
    );
    for (const message of selectedMessages) message.is_read = true;
    return { data: { updated: selectedMessages.length } };
  });
  on.post('/inbox/messages/mark-notified', (call) => {
    const ids = call.list('ids');
    const selectedMessages = messages(call).filter((message) => ids.includes(String(message.id)));
    for (const message of selectedMessages) message.notified = true;
    return { data: { updated: selectedMessages.length } };
  });

  on.get('/favorite/group', (call) => {
    const mine = call.world.get(favorites).filter((group) => group.user_id === call.me);
    const { items, ...figures } = pageOf(call, mine.toSorted(newestBy('created_at')), 20);
    return { groups: items, ...figures };
  });
  on.delete('/favorite/group', (call) => {
    const id = call.text('id');
    const all = call.world.get(favorites);
    if (!remove(all, (group) => group.user_id === call.me && String(group.id) === id))
      throw new HttpError(404, '收藏不存在');
    return { success: true };
  });
  on.post('/favorite/messages', (call) => {
    const group = {
      id: call.world.nextId('favorite'),
      user_id: call.me,
      name: call.text('name'),
      meta: {
        chat_id: call.number('chat_id', 0),
        type: 'chat' as const,
        message_ids: call.list('message_ids'),
      },
      created_at: call.world.time(),
    };
    call.world.get(favorites).push(group);
    return group;
  });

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

  on.get('/notify-messages', (call) => {
    const mine = call.world.get(pointsNotices).filter((notice) => notice.user_id === call.me);
    // Only `complete` has answered the survey.
    const records =
      call.me === ACCOUNTS.complete.user_id ? [{ id: 1, created_at: call.world.time(-DAY) }] : [];
    return codedBody(mine, { questionnaire_records: records });
  });
  on.delete('/notify-messages/:id', (call) => {
    const id = call.params['id'];
    remove(call.world.get(pointsNotices), (notice) => notice.user_id === call.me && String(notice.id) === id);
    return codedBody(null);
  });

  on.get('/push/preferences', (call) => ({
    data: { agent_schedule_result_enabled: call.world.get(preferences)[call.me] ?? true },
  }));
  on.put('/push/preferences', (call) => {
    const enabled = call.flag('agent_schedule_result_enabled');
    call.world.get(preferences)[call.me] = enabled;
    return { data: { agent_schedule_result_enabled: enabled } };
  });
});
