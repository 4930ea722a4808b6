import { createdResponse, findOr404, HttpError, routes, type Call } from '../core';
import { ownCompaniesOf } from './lifecycle';
import { newSeaGroup, type SeaGroup } from './records';
import { companiesOf, seaGroups } from './seed';
import { uniqueName } from './tags';

function groupsOf({ world, me }: Call): SeaGroup[] {
  const all = world.get(seaGroups);
  // Creates the default group of a new user.
  if (!all.some(({ user_id }) => user_id === me)) {
    all.push(newSeaGroup(world.nextId('sea-group'), me, '默认分组', 1));
    world.changes += 1;
  }
  return all.filter(({ user_id }) => user_id === me);
}

function toBody(call: Call, { user_id, ...group }: SeaGroup) {
  const members = companiesOf(call.world, user_id).filter(
    ({ sea_group_id, deleted_at }) => sea_group_id === group.id && !deleted_at,
  );
  return { ...group, member_count: members.length };
}

const groupOf = (call: Call) => findOr404(groupsOf(call), call.params['id'], '公海分组不存在，刷新后再试');

const newName = (call: Call, own?: SeaGroup) =>
  uniqueName(
    call,
    '分组',
    groupsOf(call).filter((group) => group !== own),
  );

export default routes((on) => {
  on.get('/prospect/sea-groups', (call) => ({ data: groupsOf(call).map((group) => toBody(call, group)) }));
  on.post('/prospect/sea-groups', (call) => {
    const name = newName(call);
    const group = newSeaGroup(call.world.nextId('sea-group'), call.me, name, groupsOf(call).length + 1);
    call.world.get(seaGroups).push(group);
    return createdResponse({ data: toBody(call, group) });
  });
  on.put('/prospect/sea-groups/:id', (call) => {
    const group = groupOf(call);
    group.name = newName(call, group);
    return { data: toBody(call, group) };
  });

  on.post('/prospect/sea-groups/:id/members', (call) => {
    const group = groupOf(call);
    const { ids, mine } = ownCompaniesOf(call);
    if (!ids.size || mine.length < ids.size) throw new HttpError(404, '部分潜客不存在，刷新后再试');
    const toAdd = mine.filter(({ sea_group_id }) => sea_group_id !== group.id);
    const moved = toAdd.filter(({ sea_group_id }) => sea_group_id !== null).length;
    for (const company of toAdd) company.sea_group_id = group.id;
    const skipped = ids.size - toAdd.length;
    return { data: { sea_group: toBody(call, group), added: toAdd.length, moved, skipped } };
  });
  on.post('/prospect/sea-groups/:id/members/remove', (call) => {
    const group = groupOf(call);
    const toRemove = ownCompaniesOf(call).mine.filter(({ sea_group_id }) => sea_group_id === group.id);
    for (const company of toRemove) company.sea_group_id = null;
    return { data: { sea_group: toBody(call, group), removed: toRemove.length } };
  });
});
