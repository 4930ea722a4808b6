/*
 * Nests the page-wide stores in a fixed order: sign-in state is outermost, and link confirmation
 * is closest to the content. Providers further in can use the contexts of those around them, so
 * changing the order can break them.
 */
import type { ReactNode } from 'react';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider, type AuthStore } from '@/core/auth';
import { EventTrackingProvider } from '@/core/tracking';
import { ExternalLinkConfirmProvider } from '@/design/controls/external-link/ExternalLinkConfirmProvider';
import { ThemeProvider } from '@/design/theme/theme-context';
import type { ThemeName } from '@/design/tokens';

/** The stores that live as long as the page, outermost first. */
export function CoreAppProviders({
  auth,
  defaultTheme,
  children,
}: {
  auth?: AuthStore;
  defaultTheme?: ThemeName;
  children?: ReactNode;
}) {
  // The conditional spreads omit a prop that was not given, instead of passing it as undefined.
  return (
    <AuthProvider {...(auth ? { store: auth } : {})}>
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
