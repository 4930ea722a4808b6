import type { ReactNode } from 'react';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider } from '@/core/auth';
import { EventTrackingProvider } from '@/core/tracking';
import { ExternalLinkConfirmProvider } from '@/design/controls/external-link/ExternalLinkConfirmProvider';
import { ThemeProvider } from '@/design/theme/theme-context';
import type { ThemeName } from '@/design/tokens';

/** The stores that live as long as the page, outermost first. */
export function CoreAppProviders({
  defaultTheme,
  children,
}: {
  defaultTheme?: ThemeName;
  children?: ReactNode;
}) {
  return (
    <AuthProvider>
      <EventTrackingProvider>
        <ChatProvider>
          <ThemeProvider {...(defaultTheme ? { defaultTheme } : {})}>
            <ExternalLinkConfirmProvider>{children}</ExternalLinkConfirmProvider>
          </ThemeProvider>
        </ChatProvider>
      </EventTrackingProvider>
    </AuthProvider>
  );
}
