import { mayManage } from '../account/seed';
import { messagesOf } from '../chat/message-store';
import { chats } from '../chat/seed';
import { createdResponse, findOr404, firstOr404, HttpError, newestBy, pagedData, pageOf } from '../core';
import { remove, routes, type Call, type World } from '../core';
import { contentOf, files } from '../files/seed';
import { companiesOf } from '../prospects/seed';
import { toSharedCompany } from '../prospects/response-bodies';
import { customsReport } from '../tendata/report';
import { shares, type ShareRecord } from './seed';

interface SharedAction {
  card?: { id: number };
  company_basic?: { id: number };
}
const PAGE_SIZE = 20;

/** The share with the hash of the link; the hash is the only access check. */
const shareOf = ({ world, query }: Call): ShareRecord =>
  firstOr404(world.get(shares), ({ meta }) => meta.hash === query.get('hash'), '分享不存在');

const sharedMessages = (world: World, { meta, message_ids }: ShareRecord) =>
  messagesOf(world, meta.chat_id).filter(({ id }) => message_ids.includes(String(id)));

/** The companies in the lists and cards of the shared messages. */
function sharedCompanies(call: Call) {
  const share = shareOf(call);
  const actions = sharedMessages(call.world, share).flatMap((message) =>
    (message.actions ?? []).map((action) => JSON.parse(action) as SharedAction),
  );
  const chat = call.world.byId(chats, share.meta.chat_id);
  return companiesOf(call.world, chat?.user_id ?? share.user_id)
    .filter(({ id, chat_card_ids }) =>
      actions.some(
        ({ card, company_basic }) => company_basic?.id === id || (card && chat_card_ids.includes(card.id)),
      ),
    )
    .map((company) => toSharedCompany(call.world, company));
}

/** Only files that appear in shared messages are public. */
function sharedFile({ world, params }: Call) {
  const file = world.get(files).find(({ key }) => key === params['key']);
  const isShown =
    file &&
    world
      .get(shares)
      .filter(({ meta }) => meta.chat_id === file.chat_id)
      .some(
        (share) =>
          file.meta.tendata_id !== undefined ||
          sharedMessages(world, share).some(
            (message) =>
              message.report_key === file.key || message.files?.some((upload) => upload.key === file.key),
          ),
      );
  if (!isShown) throw new HttpError(404, '文件不存在或未分享');
  return file;
}

export default routes((on) => {
  on.post('/sharing/messages', (call) => {
    // An administrator can share chats of the organisation's members.
    const open = call.world.get(chats).filter(({ user_id }) => mayManage(call.world, call.me, user_id));
    const chat = findOr404(open, String(call.number('chat_id', 0)), '会话不存在');
    const message_ids = ((call.body['message_ids'] ?? []) as unknown[]).map(String);
    if (!message_ids.length) throw new HttpError(400, '请选择要分享的消息');
    const id = call.world.nextId('message-share');
    const group: ShareRecord = {
      id,
      user_id: call.me,
      name: call.text('name'),
      created_at: call.world.time(),
      // Contains characters that a link must encode.
      meta: { hash: `share+${id}/${chat.id}`, chat_id: chat.id },
      message_ids,
    };
    call.world.get(shares).push(group);
    return createdResponse({ group });
  });
  on.get('/sharing/batch', (call) => {
    const mine = call.world.ownedBy(shares, call.me);
    const { items, ...figures } = pageOf(call, mine.toSorted(newestBy('created_at')));
    return { groups: items, ...figures };
  });
  on.delete('/sharing/:id', (call) => {
    const removed = remove(
      call.world.get(shares),
      (share) => share.user_id === call.me && String(share.id) === call.params['id'],
    );
    if (!removed) throw new HttpError(404, '分享不存在');
    return { success: true };
  });
  on.open.get('/sharing', (call) => {
    const group = shareOf(call);
    const all = sharedMessages(call.world, group);
    const from = (call.number('page', 1) - 1) * PAGE_SIZE;
    return {
      group,
      messages: { data: all.slice(from, from + PAGE_SIZE), has_more: all.length > from + PAGE_SIZE },
    };
  });
  on.open.get('/sharing/prospect-companies', (call) => pagedData(call, sharedCompanies(call)));
  on.open.get('/sharing/prospect/companies/:id', (call) => ({
    data: findOr404(sharedCompanies(call), call.params['id'], '公司不存在'),
  }));
  on.open.get('/sharing/file/:key*', (call) => {
    const file = sharedFile(call);
    const { file_name, tendata_id } = file.meta;
    return {
      meta: { type: tendata_id ? 'tendata' : file.source, file_name },
      content: new TextDecoder().decode(contentOf(call.world, file)),
      tendata: customsReport(call.world, file),
    };
  });
});
