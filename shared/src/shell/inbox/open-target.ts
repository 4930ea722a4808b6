import {
  appendOutreachPoolEntryQuery,
  buildOutreachDetailUrl,
  OUTREACH_LIST_ENTRY_TAB,
} from '@/outreach/detail-url';
import {
  isInboxGeneralCategory,
  isInboxProfileAccountsEvent,
  resolveInboxPoolEntryQuery,
} from '@/outreach/inbox-events';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { withSlash } from '@/routing/web-path';
import type { InboxMessage } from './api';

type InboxOpenTarget =
  | { kind: 'none' }
  | { kind: 'profile_outreach_accounts' }
  | { kind: 'outreach'; address: string };

/** The link if it has a query, which is more specific than the assistant's page, or if there is no assistant. */
function resolveInboxDeepLink(
  deepLink: string | null | undefined,
  agentId: number | null | undefined,
): string {
  const link = deepLink?.trim() ?? '';
  const agent = agentId && agentId > 0 ? agentId : null;
  if (link.includes('?'))
    return agent && !/[?&]agentId=/.test(link) ? `${withSlash(link)}&agentId=${agent}` : withSlash(link);
  if (agent) return buildOutreachDetailUrl(agent, { tab: OUTREACH_LIST_ENTRY_TAB });
  return link ? withSlash(link) : ROUTES.OUTREACH;
}

/** Returns the page or dialog to open for a message. */
export function resolveInboxOpenTarget(message: InboxMessage): InboxOpenTarget {
  if (isInboxGeneralCategory(message.category)) return { kind: 'none' };
  if (isInboxProfileAccountsEvent(message.event_key)) return { kind: 'profile_outreach_accounts' };
  return {
    kind: 'outreach',
    address: appendOutreachPoolEntryQuery(
      resolveInboxDeepLink(message.deep_link, message.agent_id),
      resolveInboxPoolEntryQuery(message.event_key, message.payload),
    ),
  };
}
