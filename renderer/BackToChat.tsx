import { Button } from '@/design/controls/button';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** The way out of a page that fills the window and has none of its own. */
export const BackToChat = () => (
  <Button onClick={() => navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true })}>返回聊天</Button>
);
