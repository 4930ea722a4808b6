import { useState, type ReactNode } from 'react';
import { createStore } from 'zustand';
import { ChatContext } from '@/conversation/chat-context';
import { ChatSession } from '@/conversation/chat-session';
import { createChatStore } from '@/conversation/create-chat-store';
import { AuthProvider, type AuthContextValue, type AuthStore } from '@/core/auth';
import { CreditProvider, type CreditState } from '@/credit/store';
import { NavigationProvider, type NavigationContextValue } from '@/navigation/navigation-context';
import { SharingProvider } from '@/team/sharing/store';
import type { ProspectCompany } from '../data/company';
import { CustomerProvider, useCustomerStore, type CustomerContextValue } from '../store/store';

/** Example companies and stores for the gallery. */

const NAMES = [
  'Nordwind Leuchten GmbH',
  'Casa Brillante S.L.',
  'Internationale Handelsgesellschaft für Beleuchtung und Elektroinstallation Silberbach & Söhne mbH',
  'Lumen & Co',
  'Ateliers Réunis de la Lumière',
];
const COUNTRIES = ['de', 'es', 'at', 'us', 'fr'];
const NEWEST = Date.parse('2026-09-12T08:00:00Z');
const PRIORITIES = ['p1', 'p2', 'p3', null];

export const exampleCompanies = (count: number, more: Partial<ProspectCompany> = {}): ProspectCompany[] =>
  Array.from({ length: count }, (_, index) => ({
    id: index + 1,
    user_id: 'me',
    display_name: NAMES[index % NAMES.length] ?? '',
    domain: `company-${index + 1}.example`,
    website_url: `https://company-${index + 1}.example`,
    prospect_type: 'importer',
    country_code: COUNTRIES[index % COUNTRIES.length] ?? null,
    employees: '51-200',
    industry: '照明批发',
    key_words: ['LED 灯具', '户外照明'],
    priority: PRIORITIES[index % PRIORITIES.length] ?? null,
    key_contact:
      index % 3
        ? [{ contact_uid: 'a', name: 'Jonas Petersen', title: 'Einkauf', email: 'jp@a.example' }]
        : [],
    is_read: index % 4 > 0,
    // Newest first, as the service sends them.
    created_at: new Date(NEWEST - index * 3_600_000).toISOString(),
    ...more,
  }));

/** A company with tags, a group, an assistant and a verified contact. */
export const reachable: ProspectCompany = {
  ...(exampleCompanies(2)[1] as ProspectCompany),
  tags: [
    { id: 1, name: '已寄样', color: '2E9D63' },
    { id: 2, name: '广交会认识' },
  ],
  acquisition_role: 'extra',
  outreach_agent: { id: 3, name: '欧洲灯具开发' },
  sea_groups: [{ id: 1, name: '欧洲' }],
  trade_presence: [{ data_source: '全球', total: 1284 }],
  key_contact: [
    {
      name: 'Marisol Ortega',
      title: 'Jefa de compras',
      email: 'm@casa.example',
      email_status: 'valid',
      phone: '+34 600 555 010',
      whatsapp: '+34 600 555 010',
      linkedin: 'https://people.example/marisol',
    },
    { name: 'Iker', title: 'Ventas', email: 'i@casa.example' },
    { name: 'Nuria Benet', title: 'Dirección general', phone: '+34 600 555 011' },
    { name: 'Somebody Else' },
  ],
};
/** These stores contain only what lists read. */
const auth: AuthStore = {
  ...createStore(() => ({ authData: { userId: 'me' } }) as unknown as AuthContextValue),
  read: () => Promise.resolve(),
  start: () => () => {},
};
const navigation = createStore(
  () =>
    ({
      userInfo: null,
      selectedOrgMemberUserId: null,
      selectedConversationId: -1,
    }) as unknown as NavigationContextValue,
);
const credit = createStore(
  () => ({ account: { member_type: 3, member_expired: false } }) as unknown as CreditState,
);
const chat = createChatStore(new ChatSession());

function WithState({ state, children }: { state: Partial<CustomerContextValue>; children: ReactNode }) {
  const store = useCustomerStore();
  useState(() => store.setState(state));
  return children;
}

interface StageProps {
  state?: Partial<CustomerContextValue>;
  width?: number;
  height?: number;
  children: ReactNode;
}

/** Renders a list with its own stores. */
export const Stage = ({ state = {}, width = 1160, height = 620, children }: StageProps) => (
  <AuthProvider store={auth}>
    <CreditProvider store={credit}>
      <ChatContext.Provider store={chat}>
        <NavigationProvider store={navigation}>
          <SharingProvider>
            <CustomerProvider>
              <WithState state={state}>
                <div style={{ width, height, border: '1px solid var(--c-border-1)' }}>{children}</div>
              </WithState>
            </CustomerProvider>
          </SharingProvider>
        </NavigationProvider>
      </ChatContext.Provider>
    </CreditProvider>
  </AuthProvider>
);
