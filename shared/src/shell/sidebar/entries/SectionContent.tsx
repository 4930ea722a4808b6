/*
 * Chooses the lists and filters shown under the main entries, by the activeMainNav value of the
 * sidebar store. SectionContent handles guests and errors; Section maps the area to its
 * components.
 */
import { useAuthContext } from '@/core/auth';
import { ContentErrorBoundary } from '@/design/controls/loading';
import type { SectionId } from '@/routing/router';
import { AgentNav, KnowledgeBaseSecondNav, OutreachNav, ProspectNav } from '../../slots';
import { ChatSection } from '../chats/ChatSection';
import { MemberFilter } from '../chats/MemberFilter';
import { useSidebar } from '../sidebar-store';
import { FileSearch } from './FileSearch';

interface Props {
  onNewChat: (() => void) | undefined;
}

/** The content of the open area below the entries. Guests have none. */
export function SectionContent(props: Props) {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const section = useSidebar((state) => state.activeMainNav);
  if (!isSignedIn) return null;
  // The section is also the boundary's reset key, so the key changes whenever another area becomes
  // active.
  return (
    <ContentErrorBoundary resetKey={section} text="列表无法显示">
      <Section {...props} section={section} />
    </ContentErrorBoundary>
  );
}

function Section({ section, onNewChat }: Props & { section: SectionId | '' }) {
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
    // The same navigation as for 'knowledgeBase', with the file search above it.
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
    // Reached by the empty section, which stands for an address without an area, and by areas
    // without a list here, such as 'email' or 'team'.
    default:
      return null;
  }
}
