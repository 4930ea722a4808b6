import { useAuthContext } from '@/core/auth';
import { ContentErrorBoundary } from '@/design/controls/loading';
import type { SectionId } from '@/routing/router';
import { AgentNav, KnowledgeBaseSecondNav, OutreachNav, ProspectNav } from '../../slots';
import { ChatSection } from '../chats/ChatSection';
import { MemberFilter } from '../chats/MemberFilter';
import { useSidebar } from '../sidebar-store';
import { FileSearch } from './FileSearch';

/** What the open area offers under the entries. Guests have nothing of their own to choose from. */
export function SectionContent() {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const section = useSidebar((state) => state.activeMainNav);
  if (!isSignedIn) return null;
  return (
    <ContentErrorBoundary about={section} text="列表无法显示">
      <Section section={section} />
    </ContentErrorBoundary>
  );
}

function Section({ section }: { section: SectionId | '' }) {
  switch (section) {
    case 'chat':
      return <ChatSection />;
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
