import type { ReactNode } from 'react';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider } from '@/core/auth';
import { EventTrackingProvider } from '@/core/tracking';
import { BusinessAppProviders } from '../../../renderer/BusinessAppProviders';

/** The stores of business screens, as in the client: `render(<Screen />, { wrapper: ClientStores })`. */
export const ClientStores = ({ children }: { children?: ReactNode }) => (
  <EventTrackingProvider>
    <AuthProvider>
      <ChatProvider>
        <BusinessAppProviders>{children}</BusinessAppProviders>
      </ChatProvider>
    </AuthProvider>
  </EventTrackingProvider>
);
