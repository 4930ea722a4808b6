import { useState, type ComponentType, type ReactNode } from 'react';
import { AgentProvider } from '@/agents/store';
import { CreditProvider } from '@/credit/store';
import { OutreachProvider } from '@/outreach/store';
import { EmailProvider } from '@/mailbox/store';
import { CustomerProvider } from '@/prospects/store/store';
import { KnowledgeBaseProvider } from '@/knowledge-base/store';
import { LoginGateProvider } from '@/routing/login-gate';
import { NavigationUIProvider } from '@/routing/navigation-ui';
import { InboxProvider } from '@/shell/inbox/store';
import { NavigationProvider } from '@/navigation/navigation-context';
import { LoginModal } from '@/shell/sign-in/LoginModal';
import { LoginProvider } from '@/shell/sign-in/login-store';
import { OrgProvider } from '@/team/store';
import { SharingProvider } from '@/team/sharing/store';
import { AccountScope } from '@/core/auth/AccountScope';
import { InactiveStores } from '@/core/auth/use-account-load';
import { getIsMobileParamFromWindow } from '@/routing/web-path';

/**
 * Keeps the stores inside from loading data in the membership centre that the desktop client embeds. That page needs
 * only the stores outside; its address contains `isMobile=true`.
 */
function InactiveInPreview({ children }: { children?: ReactNode }) {
  const [isPreview] = useState(getIsMobileParamFromWindow);
  return <InactiveStores value={isPreview}>{children}</InactiveStores>;
}

/** The stores of one user, outermost first. Each may read the ones before it. */
const ACCOUNT_STORES: readonly ComponentType<{ children?: ReactNode }>[] = [
  AccountScope,
  CreditProvider,
  NavigationUIProvider,
  NavigationProvider,
  InactiveInPreview,
  CustomerProvider,
  OrgProvider,
  AgentProvider,
  OutreachProvider,
  EmailProvider,
  KnowledgeBaseProvider,
  SharingProvider,
  InboxProvider,
];

/**
 * The sign-in providers are outside of the account stores, which are recreated when the user changes: that
 * must not interrupt a sign-in.
 */
export function BusinessAppProviders({ children }: { children?: ReactNode }) {
  return (
    <LoginProvider>
      <LoginGateProvider>
        {ACCOUNT_STORES.reduceRight<ReactNode>(
          (content, Provider) => (
            <Provider>{content}</Provider>
          ),
          children,
        )}
        <LoginModal />
      </LoginGateProvider>
    </LoginProvider>
  );
}
