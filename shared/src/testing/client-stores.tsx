import type { ReactNode } from 'react';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider } from '@/core/auth';
import { EventTrackingProvider } from '@/core/tracking';
import { BusinessAppProviders } from '../../../renderer/BusinessAppProviders';
// The stores load these on first use: loaded here so that loading does not count towards a test's timeout.
import '@/core/reading/engine';
import '@/credit/actions';
import '@/navigation/persist-chat-drafts';
import '@/prospects/store/actions';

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
