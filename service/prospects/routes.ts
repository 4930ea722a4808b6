import { found, newestBy, pagedData } from '../core/resource';
import type { Call } from '../core/call';
import { routes } from '../core/router';
import { chatLinksOf } from './chat-links';
import { companies } from './seed';

const mine = (call: Call) => call.world.get(companies).filter((company) => company.user_id === call.me);

function listed(call: Call) {
  const card = call.number('chat_card_id', 0);
  const ids = call.list('company_basic_ids').map(Number);
  const wanted = call.query.get('q')?.trim().toLowerCase();
  const lifecycle = call.query.get('lifecycle') ?? 'active';
  return mine(call).filter(
    (company) =>
      (!card || company.chat_card_ids.includes(card)) &&
      (!ids.length || ids.includes(company.id)) &&
      (lifecycle === 'all' || company.is_deleted === (lifecycle === 'trash')) &&
      (!wanted || `${company.display_name} ${company.domain}`.toLowerCase().includes(wanted)),
  );
}

export default routes((on) => {
  on.get('/prospect/companies', (call) => {
    const order = newestBy<ReturnType<typeof mine>[number]>('created_at');
    const oldestFirst = call.query.get('sort_order') === 'asc';
    return pagedData(
      call,
      listed(call).toSorted((a, b) => (oldestFirst ? order(b, a) : order(a, b))),
    );
  });
  on.get('/prospect/companies/:id', (call) => {
    const company = found(mine(call), call.params['id'], '这条潜客不存在，可能已被删除，刷新后再试');
    return { data: { ...company, chats: chatLinksOf(call.world, company) } };
  });
  on.post('/prospect/companies/:id/read', (call) => {
    const company = found(mine(call), call.params['id'], '这条潜客不存在，可能已被删除，刷新后再试');
    company.is_read = true;
    return { data: { id: company.id, is_read: true } };
  });
});
