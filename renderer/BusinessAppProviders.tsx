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

/** The membership centre in the client's preview is a page of its own, and all that is seen of it. */
function RestInShop({ children }: { children?: ReactNode }) {
  const [isResting] = useState(getIsMobileParamFromWindow);
  return <InactiveStores value={isResting}>{children}</InactiveStores>;
}

/** The stores that belong to one user, outermost first: each may read those before it. */
const ACCOUNT_STORES: readonly ComponentType<{ children?: ReactNode }>[] = [
  AccountScope,
  CreditProvider,
  NavigationUIProvider,
  NavigationProvider,
  RestInShop,
  CustomerProvider,
  OrgProvider,
  AgentProvider,
  OutreachProvider,
  EmailProvider,
  KnowledgeBaseProvider,
  SharingProvider,
  InboxProvider,
];

/** Signing in stands outside: the change of user that it brings about must not end it half-way. */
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
