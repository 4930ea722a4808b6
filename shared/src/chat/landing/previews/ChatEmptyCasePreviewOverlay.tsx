import { useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import type { CasePreviewItem, CaseReuse, SharedCaseActions } from '@/chat/window/slots';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { showGlobalToast } from '@/design/theme';
import type { ChatConversation } from '@/navigation/types';
import type { ProspectCompany } from '@/prospects/data/company';
import type { SharedChat, SharingGroup } from '@/team/sharing/api';
import { useSharingContext } from '@/team/sharing/store';
import { CasePreviewProspectsSheet } from './CasePreviewProspectsSheet';
import { ChatEmptyCasePreviewHeader } from './ChatEmptyCasePreviewHeader';
import { PreviewFrame } from './PreviewFrame';
import styles from './case-preview.module.css';

interface ChatEmptyCasePreviewOverlayProps {
  item: CasePreviewItem;
  isMobile: boolean;
  onClose: () => void;
  onReuse: (prompt: string) => void;
  /** Renders the shared chat after it was loaded into the sharing store. */
  renderChat: (conversation: ChatConversation, sharing: SharedCaseActions, reuse: CaseReuse) => ReactNode;
}

const conversationOf = ({ name, meta }: SharingGroup, title: string): ChatConversation => ({
  id: meta.chat_id || 0,
  name: name || title,
  agent_name: name || title,
});

/** Preview of an example chat and its results, with a button to repeat it. */
export function ChatEmptyCasePreviewOverlay(props: ChatEmptyCasePreviewOverlayProps) {
  const { item, isMobile, onClose, onReuse, renderChat } = props;
  const { sharingHash, title, prompt } = item;
  const companies = useSharingContext((state) => state.sharingCompanies);
  const refreshByHash = useSharingContext((state) => state.refreshByHash);
  const clearSharingSession = useSharingContext((state) => state.clearSharingSession);
  const [conversation, setConversation] = useState<ChatConversation | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  /** On phones: the open company, or the list if `company` is null. */
  const [prospects, setProspects] = useState<{ company: ProspectCompany | null } | null>(null);

  const show = useEffectEvent((shared: SharedChat | null | 'failed') => {
    if (shared === 'failed') return setFailed(true);
    if (shared) return setConversation(conversationOf(shared.group, title));
    // The example no longer exists.
    showGlobalToast('加载案例失败', 'error');
    onClose();
  });
  useEffect(() => {
    // An outdated request also returns no group; that is not an error of this example.
    let isCurrent = true;
    clearSharingSession();
    void refreshByHash(sharingHash)
      .catch((failure: unknown) => {
        console.error('[ChatEmptyCasePreviewOverlay] Failed to load case:', failure);
        return 'failed' as const;
      })
      .then((shared) => {
        if (isCurrent) show(shared);
      });
    return () => {
      isCurrent = false;
      clearSharingSession();
    };
  }, [sharingHash, refreshByHash, clearSharingSession, attempt]);
  const retry = () => {
    setFailed(false);
    setAttempt(attempt + 1);
  };

  const reuse = () => {
    onClose();
    // Waits until the closed dialog has restored the focus; then the text box can take it.
    requestAnimationFrame(() => requestAnimationFrame(() => onReuse(prompt)));
  };
  const openCompany = (id: number) => {
    const company = companies.find((candidate) => String(candidate.id) === String(id));
    if (company) setProspects({ company });
    else showGlobalToast('未找到该公司，请稍后重试', 'warning');
  };
  const openList = () => setProspects({ company: null });
  return (
    <PreviewFrame title={title} isMobile={isMobile} onClose={onClose}>
      {isMobile ? (
        <ChatEmptyCasePreviewHeader
          title={title}
          sharingCompaniesLength={companies.length}
          onOpenProspects={openList}
          onClose={onClose}
        />
      ) : null}
      <div className={styles.chat}>
        {conversation ? (
          renderChat(
            conversation,
            { onOpenSharingProspects: openList, onOpenSharingCompanyDetail: openCompany },
            { onReuse: reuse },
          )
        ) : hasFailed ? (
          <LoadFailure fills text="加载案例失败" onRetry={retry} />
        ) : (
          <LoadingComponent isModal={false} displayText="正在加载案例..." />
        )}
      </div>
      {prospects ? (
        <CasePreviewProspectsSheet
          companies={companies}
          chatId={conversation?.id ?? 0}
          initialCompany={prospects.company}
          onClose={() => setProspects(null)}
        />
      ) : null}
    </PreviewFrame>
  );
}
