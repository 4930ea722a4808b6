import { useCurrentMinute } from '@/platform/time';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isPolicyActive, type Policy } from './policy';

const POLICIES: readonly Policy[] = [
  { kind: 'contacts', choice: 'approve' },
  { kind: 'contacts', choice: 'reject' },
  { kind: 'background_check', choice: 'approve' },
  { kind: 'background_check', choice: 'reject' },
];

/** Returns the policies of the open chat that are active now. */
export function usePolicies(): Policy[] {
  const chat = useNavigationContext((state) => state.selectedConversation);
  const now = useCurrentMinute();
  return chat ? POLICIES.filter((policy) => isPolicyActive(chat, policy, now)) : [];
}
