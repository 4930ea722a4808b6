import { useAuthContext } from '@/core/auth';
import { AgentNav, KnowledgeBaseSecondNav, OutreachNav, ProspectNav } from '../../slots';
import { ChatSection } from '../chats/ChatSection';
import { MemberFilter } from '../chats/MemberFilter';
import { useSidebar } from '../sidebar-store';
import { FileSearch } from './FileSearch';

/** What the open area offers under the entries. Guests have nothing of their own to choose from. */
export function SectionContent({ onNewChat }: { onNewChat?: (() => void) | undefined }) {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const section = useSidebar((state) => state.section);
  if (!isSignedIn) return null;
  switch (section) {
    case 'chat':
      return <ChatSection onNewChat={onNewChat} />;
    case 'customer':
      return (
        <>
          <MemberFilter placeholder="查看其他成员潜客" />
          <ProspectNav />
        </>
      );
    case 'file':
      return (
        <>
          <FileSearch />
          <KnowledgeBaseSecondNav />
        </>
      );
    case 'knowledgeBase':
      return <KnowledgeBaseSecondNav />;
    case 'agent':
      return <AgentNav />;
    case 'outreach':
      return <OutreachNav />;
    default:
      return null;
  }
}
