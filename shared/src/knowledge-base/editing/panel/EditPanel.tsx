import { useEffect, useEffectEvent } from 'react';
import { useStore } from 'zustand';
import { useBackHandler } from '@/design/overlay';
import { isFrameDebugEnabled } from '../frame-log';
import type { EditAnchor, EditQuote } from '../quotes/quote';
import { appendQuote, emptyDraft, MAX_QUOTES } from '../request/draft';
import { EditChatSidebar, type EditedConversation } from './EditChatSidebar';
import { keepPassageInPlace, useArticle, useReloadOnPublished, type KbEditedPage } from './edited-page';
import { SelectionBar } from './SelectionBar';
import { useEditRuntime } from './use-edit-runtime';

interface EditPanelProps extends EditedConversation {
  page: KbEditedPage;
  /** The panel is mounted while closed too: it also offers to quote the selected text. */
  open: boolean;
  onOpen: () => void;
  /** Called if the service does not offer editing; the edit button is then hidden. */
  onUnavailable: () => void;
  onToast: (text: string) => void;
}

/** Edits the page beside it through a conversation. While closed, it still offers to quote the selected text. */
export function EditPanel(props: EditPanelProps) {
  const { target, open, page, readOnly, ownerUserId, onOpen, onClose, onToast, onUnavailable } = props;
  const { role, pagePath } = target;
  const { runtime, highlights } = useEditRuntime(ownerUserId);
  useReloadOnPublished(page, role);
  const isDisabled = useStore(runtime.panel, (state) => state.disabled);
  const reportUnavailable = useEffectEvent(() => onUnavailable());
  useEffect(() => {
    if (isDisabled) reportUnavailable();
  }, [isDisabled]);

  const isOpen = (open || isFrameDebugEnabled()) && !isDisabled;
  useBackHandler(isOpen, onClose);
  const setView = useEffectEvent(() => runtime.setView({ target, open: isOpen }));
  useEffect(() => setView(), [runtime, role, pagePath, isOpen]);

  const article = useArticle(page, pagePath);
  useEffect(() => {
    highlights.show(article, role, pagePath);
  }, [highlights, article, role, pagePath]);

  const quoteOf = (anchor: EditAnchor): EditQuote => ({ ...anchor, role, pagePath });
  const addQuote = (anchor: EditAnchor) => {
    const quote = quoteOf(anchor);
    const draft = appendQuote(runtime.panel.getState().roles[role]?.draft ?? emptyDraft(), quote);
    if (!draft) return onToast(`一次最多引用 ${MAX_QUOTES} 段`);
    runtime.updateDraft(draft);
    highlights.addHighlight(quote);
    if (!open) {
      if (article) keepPassageInPlace(article, page.scroller(), anchor);
      onOpen();
    }
    runtime.focusTextField();
    onToast('已引用到对话');
  };
  return (
    <>
      {readOnly || isDisabled || !article ? null : (
        <SelectionBar
          article={article}
          isHighlighted={highlights.isHighlighted}
          onQuote={addQuote}
          onHighlight={(anchor) => highlights.addHighlight(quoteOf(anchor))}
          onUnhighlight={highlights.removeHighlight}
        />
      )}
      {isOpen ? (
        <EditChatSidebar {...props} runtime={runtime} onUnhighlight={highlights.removeQuote} />
      ) : null}
    </>
  );
}
