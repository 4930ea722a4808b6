import { Button } from '@/design/controls/button';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** A button for full-window pages without navigation of their own. */
export const BackToChat = () => (
  <Button onClick={() => navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true })}>返回聊天</Button>
);
