import { createdResponse, defineData, HttpError, routes, type Call } from '../../core';
import { requireBase } from '../knowledge-base';
import { assertNotBuilding } from '../build/start';
import { ownerOf } from '../files';
import { withScheme } from './address';
import { EVIDENCE, assertValidAddress, NEEDS_CONFIRMATION, problemOf } from './simulated-problems';
import { isRegistered, MAX_SITES, addSite, sitesOf } from './sites';

/** Sites that may belong to another company. The user can confirm that they do not, but only for one site of each knowledge base. */
const confirmations = defineData(
  'kb-confirmations',
  (): { user_id: string; url: string; token: string; used: boolean }[] => [],
);

function add(call: Call) {
  const { world } = call;
  const owner = ownerOf(call);
  const url = withScheme(call.text('url'));
  assertValidAddress(url);
  requireBase(world, owner);
  assertNotBuilding(world, owner);
  if (isRegistered(world, owner, url)) throw new HttpError(409, '这个站已经在库里了', 52157);
  if (sitesOf(world, owner).length >= MAX_SITES)
    throw new HttpError(400, '一份企业档案最多 5 个来源站点', 52156);

  const ownConfirmations = world.ownedBy(confirmations, owner);
  const token = call.text('confirmToken');
  if (token) {
    const confirmation = ownConfirmations.find((one) => one.token === token && one.url === url && !one.used);
    if (!confirmation) throw new HttpError(400, '确认已失效', 400, { reason: 'confirm_invalid' });
    confirmation.used = true;
  } else {
    const problem = problemOf(url);
    if (problem?.code === NEEDS_CONFIRMATION) {
      if (ownConfirmations.some(({ used }) => used))
        throw new HttpError(409, '已经确认过一个站点', NEEDS_CONFIRMATION, { reason: 'confirm_quota' });
      const confirmToken = `confirm-${world.nextId('kb-confirmation')}`;
      world.get(confirmations).push({ user_id: owner, url, token: confirmToken, used: false });
      throw new HttpError(problem.status, problem.text, problem.code, { confirmToken, evidence: EVIDENCE });
    }
    if (problem) throw new HttpError(problem.status, problem.text, problem.code);
  }
  const site = addSite(world, owner, url, token ? 'user_confirmed' : 'verified');
  return createdResponse({ data: { site } });
}

export default routes((on) => {
  on.get('/kb/sites', (call) => ({
    data: { sites: sitesOf(call.world, ownerOf(call)), maxSites: MAX_SITES },
  }));
  on.post('/kb/sites', add);
});
