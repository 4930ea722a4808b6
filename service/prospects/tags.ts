import { mayManage } from '../account/seed';
import { createdResponse, findOr404, HttpError, routes, type Call } from '../core';
import { newTag, type ProspectTag } from './records';
import { prospectTags } from './seed';
import { toListedCompany } from './response-bodies';
import { companyOf, visibleCompanies } from './visible-companies';

/** System tags, the caller's own, and for administrators those of all members. */
function visibleTags({ world, me, query }: Call): ProspectTag[] {
  const member = query.get('specific_user_id');
  const isShown = (owner: string | null) =>
    !owner || ((!member || owner === member) && mayManage(world, me, owner));
  return world.get(prospectTags).filter(({ user_id }) => isShown(user_id));
}

const editableTag = (call: Call) =>
  findOr404(
    visibleTags(call).filter(({ is_deleted }) => !is_deleted),
    call.params['id'],
    '标签不存在，刷新后再试',
  );

/** Reads a new name. Throws when another record of this kind has it. */
export function uniqueName(call: Call, kind: string, others: readonly { name: string }[]): string {
  const name = call.text('name');
  if (!name) throw new HttpError(400, `请输入${kind}名称`);
  if (others.some((other) => other.name === name)) throw new HttpError(400, `${kind}名称已存在`);
  return name;
}

function newName(call: Call, { tag_type, id }: Pick<ProspectTag, 'tag_type'> & { id?: number }): string {
  const others = call.world
    .get(prospectTags)
    .filter((tag) => tag.tag_type === tag_type && tag.id !== id && !tag.is_deleted)
    .filter(({ user_id }) => !user_id || user_id === call.me);
  return uniqueName(call, tag_type ? '快捷筛选' : '标签', others);
}

/** The requested labels, validated; saved filters are not allowed. */
function labelsOf(call: Call): number[] {
  const ids = [...new Set(call.list('company_tag_ids').map(Number))];
  const existingIds = new Set(
    visibleTags(call)
      .filter(({ is_deleted, tag_type }) => !is_deleted && !tag_type)
      .map(({ id }) => id),
  );
  if (!ids.every((id) => existingIds.has(id))) throw new HttpError(400, '标签不存在，刷新后再试');
  return ids;
}

const criteriaOf = ({ body }: Call) => (body['filter_criteria'] ?? null) as ProspectTag['filter_criteria'];

export default routes((on) => {
  on.get('/prospect/tags', (call) => ({ data: visibleTags(call) }));
  on.post('/prospect/tags', (call) => {
    const tag_type = call.text('tag_type') === 'QUICK_FILTER' ? ('QUICK_FILTER' as const) : null;
    const tag = {
      ...newTag(call.world.nextId('prospect-tag'), call.me, newName(call, { tag_type })),
      sort_order: call.number('sort_order', 0),
      tag_type,
      filter_criteria: tag_type && criteriaOf(call),
    };
    call.world.get(prospectTags).push(tag);
    return createdResponse({ data: tag });
  });
  on.put('/prospect/tags/:id', (call) => {
    const tag = editableTag(call);
    tag.name = newName(call, tag);
    tag.sort_order = call.number('sort_order', tag.sort_order);
    if (tag.tag_type && call.body['filter_criteria']) tag.filter_criteria = criteriaOf(call);
    return { data: tag };
  });
  on.delete('/prospect/tags/:id', (call) => {
    const tag = editableTag(call);
    if (!tag.user_id) throw new HttpError(400, '系统标签不能删除');
    tag.is_deleted = true;
    return new Response(null, { status: 204 });
  });

  on.put('/prospect/companies/:id/tags', (call) => {
    const company = companyOf(call);
    company.tag_ids = labelsOf(call);
    company.updated_at = call.world.time();
    return { data: { tags: toListedCompany(call.world, company).tags } };
  });
  on.post('/prospect/companies/batch/tags', (call) => {
    const labels = labelsOf(call);
    const ids = new Set(call.list('company_basic_ids').map(Number));
    let created_count = 0;
    for (const company of visibleCompanies(call)) {
      if (!ids.has(company.id)) continue;
      const added = labels.filter((id) => !company.tag_ids.includes(id));
      company.tag_ids.push(...added);
      created_count += added.length;
    }
    return { data: { created_count } };
  });
});
