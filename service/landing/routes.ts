import { codedBody } from '../core/responses';
import { routes } from '../core/router';
import { defineData } from '../core/world';
import { LAMPS } from '../trade/example';
import { tradeOf } from '../trade/trade';
import { exploreContent, itemsOf } from './explore';
import { claimGift, isClaimable } from './gifts';
import { promptBatches } from './prompts';

const servedBatches = defineData('prompt-batches', () => ({ count: 0 }));

export default routes((on) => {
  on.open.get('/content/config', () => codedBody({ quick_prompt_enabled: true }));
  on.open.get('/content/quick-prompt/items', ({ base, world, session }) => {
    const batches = promptBatches(base, session ? tradeOf(world, session.user_id) : LAMPS);
    const turn = world.get(servedBatches);
    const batch = batches[turn.count % batches.length];
    turn.count += 1;
    return codedBody(batch);
  });
  on.open.get('/content/explore/tags', (call) => codedBody(exploreContent(call).tags));
  on.open.get('/content/explore/items', (call) => codedBody(itemsOf(call, call.query.get('tag') ?? '')));

  on.get('/member-claim/status', ({ world, me }) => ({ data: { claimable: isClaimable(world, me) } }));
  on.post('/member-claim', ({ world, me }) => ({ data: claimGift(world, me) }));
});
