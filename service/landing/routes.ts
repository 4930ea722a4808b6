import { codedBody, defineData, fill, HOUR, routes, type Call } from '../core';
import { LAMPS, tradeOf, type Trade } from '../trade/trade';
import exploreText from './explore.json?raw';
import { claimGift, isClaimable } from './gifts';
import promptText from './prompts.json?raw';

interface Content {
  tags: object[];
  /** The ids of the items of each tag. */
  tabs: Partial<Record<string, number[]>>;
  items: { id: number }[];
}

/**
 * Reads what an empty chat shows below the tags. The tags are unsorted, with blanks around a name, an empty name, and a tag without
 * items. The last items of the first tab lack a required field or have an unknown type, so the client must leave them out.
 */
const exploreContent = ({ base, world }: Call): Content =>
  JSON.parse(exploreText, (name, value: unknown) => {
    // In hours from now.
    if (name === 'activity_end_time') return world.time(Number(value) * HOUR);
    return typeof value === 'string' ? fill(value, { base }) : value;
  }) as Content;

/**
 * Batches of suggestions for an empty chat, about the user's own goods and markets. Without a text, the client sends the title; one
 * link has no page to open yet.
 */
function promptBatches(base: string, { goods: [{ name }], markets, isUnknown }: Trade): object[][] {
  const [first = '德国', second = '法国'] = markets.map((market) => market.name);
  const values = { base, goods: isUnknown ? '' : name, first, second };
  return JSON.parse(promptText, (_, value: unknown) =>
    typeof value === 'string' ? fill(value, values) : value,
  ) as object[][];
}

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
  on.open.get('/content/explore/items', (call) => {
    const { tabs, items } = exploreContent(call);
    return codedBody(
      (tabs[call.query.get('tag') ?? ''] ?? []).map((id) => items.find((item) => item.id === id)),
    );
  });

  on.get('/member-claim/status', ({ world, me }) => ({ data: { claimable: isClaimable(world, me) } }));
  on.post('/member-claim', ({ world, me }) => ({ data: claimGift(world, me) }));
});
