import type { PushPreference } from '@/agents/calls/push-preferences';
import { ACCOUNTS } from '../account/seed';
import { codedBody, DAY, findOr404, HttpError, pageOf, remove, routes, type Call } from '../core';
import text from './document.md?raw';
import { ALL_PUSH_ON, pointsNotices, pushPreferences, systemNotices, versions } from './seed';

/** Legal and help texts by their key. They differ only in their title. */
const TITLES: Record<string, string> = {
  TERMS: '用户协议',
  PRIVACY: '隐私政策',
  ALGO: '算法公示',
  PAID_AGGREMENT: '付费服务协议',
  COMPLAINT_GUIDELINES: '投诉指引',
};

const pushOf = ({ world, me }: Call) => ({ ...ALL_PUSH_ON, ...world.get(pushPreferences)[me] });

export default routes((on) => {
  on.open.post('/event-tracking', () => ({ success: true }));
  on.open.post('/site-journey/events', () => ({ signup_recorded: false }));
  on.open.get('/documentation', (call) => {
    const title = TITLES[call.query.get('key') ?? ''];
    if (!title) throw new HttpError(404, '文档不存在');
    return { data: { content: text.replaceAll('{title}', title) } };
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

  on.get('/notify-messages', (call) => {
    const mine = call.world.ownedBy(pointsNotices, call.me);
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

  on.get('/push/preferences', (call) => ({ data: pushOf(call) }));
  on.put('/push/preferences', (call) => {
    const data = pushOf(call);
    for (const name of Object.keys(call.body)) {
      if (!Object.hasOwn(data, name)) throw new HttpError(400, '没有这项通知设置');
      data[name as PushPreference] = call.flag(name);
    }
    call.world.get(pushPreferences)[call.me] = data;
    return { data };
  });
});
