import { routes, type Call, type World } from '../core';
import { removeFromPool, findMember } from '../outreach/pool/members';
import type { ProspectCompany } from './records';
import { companiesOf } from './seed';

/** The caller's companies that are named in the request, and the requested ids. */
export function ownCompaniesOf(call: Call): { ids: Set<number>; mine: ProspectCompany[] } {
  const ids = new Set(call.list('company_basic_ids').map(Number));
  return { ids, mine: companiesOf(call.world, call.me).filter(({ id }) => ids.has(id)) };
}

/** Moves a company to the recycle bin. Returns false when an assistant is writing to it. */
function trash(world: World, company: ProspectCompany): boolean {
  const member = company.outreach_agent_id && findMember(world, company.outreach_agent_id, company.id);
  if (member && !member.left) {
    if (member.started_at && !member.paused_at) return false;
    removeFromPool(world, member, 'exited');
  }
  company.deleted_at ??= world.time();
  return true;
}

function restore(_world: World, company: ProspectCompany): boolean {
  company.deleted_at = null;
  return true;
}

const moveSelected = (move: typeof trash) => (call: Call) => {
  const { ids, mine } = ownCompaniesOf(call);
  const updated_ids = mine.filter((company) => move(call.world, company)).map(({ id }) => id);
  const updated_count = updated_ids.length;
  return { data: { updated_ids, updated_count, failed_count: ids.size - updated_count } };
};

export default routes((on) => {
  on.post('/prospect/companies/batch/trash', moveSelected(trash));
  on.post('/prospect/companies/batch/restore', moveSelected(restore));
});
