import type { ReactNode } from 'react';
import { useNavigationContext } from '@/navigation/navigation-context';
import { CompactAppLayout } from './CompactAppLayout';

/** The frame around every business page, the same for each `routePath`. */
export function BusinessRouteLayout({ children }: { routePath: string; children?: ReactNode }) {
  const onNewChat = useNavigationContext((state) => state.handleNewChat);
  return (
    <CompactAppLayout onNewChat={onNewChat} showSecondaryNav>
      {children}
    </CompactAppLayout>
  );
}
