import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { suspendAutoOpen } from '@/platform/auto-open';
import { emitCrossPlatformEvent } from '@/platform/events';
import { ComposerAttachmentPreview } from '../attachments/ComposerAttachmentPreview';
import { useChatContext } from '@/conversation/chat-context';
import type { ComposerQuote } from '@/conversation/types';
import { isNewChat } from '@/navigation/new-chat';
import { CompanyBasicQuoteChips } from '../references/CompanyBasicQuoteChips';
import { removeReferencedFileAt } from '@/conversation/library/file-reference-draft';
import { FileReferenceStrip } from '../references/FileReferenceStrip';
import { useReferencedFiles } from '../references/use-referenced-files';
import type { ComposerStore } from './composer-store';
import styles from './composer.module.css';

/** Time to begin the text that belongs to an added item. Forgotten items must not keep dialogs closed. */
const FIRST_WORD_MS = 5000;

/** Lists what will be sent with the text: companies, uploads and library files. */
export function AttachedItems({ chatId, composer }: { chatId: number; composer: ComposerStore }) {
  const attachments = useStore(composer.attachments, (state) => state.attachments);
  const { retryComposerAttachment: retry, removeAt } = composer.attachments.getState();
  const quotes = useChatContext((state) => state.composerQuotes);
  const setQuotes = useChatContext((state) => state.setComposerQuotes);
  const references = useReferencedFiles();
  const list = useRef<HTMLDivElement>(null);
  const count = attachments.length + quotes.length + references.length;
  // In an empty chat the box grows downwards; in a low window the text and the send button would move out of
  // view.
  useEffect(() => {
    if (count) list.current?.parentElement?.scrollIntoView?.({ block: 'nearest' });
  }, [count]);
  useEffect(() => {
    if (!count) return;
    const resume = suspendAutoOpen();
    const timer = setTimeout(resume, FIRST_WORD_MS);
    return () => {
      clearTimeout(timer);
      resume();
    };
  }, [count]);
  const open = ({ id: companyId, display_name: title }: ComposerQuote) =>
    emitCrossPlatformEvent('chat:companyBasicDetailOpen', { chatId, companyId, title });
  return (
    <div ref={list} className={styles.attachedItems}>
      <CompanyBasicQuoteChips
        quotes={quotes}
        variant="composer"
        onRemove={(index) => setQuotes((current) => current.toSpliced(index, 1))}
        // Most new chats have no side panel in which the company could open.
        onQuotePress={isNewChat(chatId) ? undefined : open}
      />
      <ComposerAttachmentPreview
        attachments={attachments}
        onRemove={removeAt}
        onRetry={(localUri) => void retry(localUri)}
      />
      <FileReferenceStrip files={references} onRemove={removeReferencedFileAt} />
    </div>
  );
}
