import { coded } from '../core/answers';
import { routes } from '../core/router';

export default routes((on) => {
  on.open.get('/content/config', () => coded({ quick_prompt_enabled: true }));
  on.open.get('/content/quick-prompt/items', () => coded([]));
  on.open.get('/content/explore/tags', () => coded([]));
  on.open.get('/content/explore/items', () => coded([]));
  on.get('/member-claim/status', () => ({ data: { claimable: false } }));
});
