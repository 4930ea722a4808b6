import { useEffect, useEffectEvent } from 'react';
import { useStore } from 'zustand';
import { useBackHandler } from '@/design/overlay';
import { isFrameDebugEnabled } from '../frame-log';
import type { EditPanelProps } from '../props';
import type { EditAnchor, EditQuote } from '../quotes/quote';
import { appendQuote, emptyDraft, MAX_QUOTES } from '../request/draft';
import { editTargetOf, type EditTarget } from '../roles';
import { EditChatSidebar } from './EditChatSidebar';
import { keepPassageInPlace } from './keep-passage-in-place';
import { SelectionBar } from './SelectionBar';
import { useArticle } from './use-article';
import { useEditRuntime } from './use-edit-runtime';

const quoteOf = (anchor: EditAnchor, { role, pagePath }: EditTarget): EditQuote => ({
  ...anchor,
  role,
  pagePath,
});

/** Edits the page beside it through a conversation. While closed, it still offers to quote the selected text. */
export function EditPanel(props: EditPanelProps) {
  const { runtime, highlights } = useEditRuntime(props);
  const { route, overview, open, page, readOnly, onOpen, onClose, onToast, onUnavailable } = props;
  const target = editTargetOf(route, overview);
  const { role, pagePath = null } = target ?? {};
  const isDisabled = useStore(runtime.store, (state) => state.disabled);
  const reportUnavailable = useEffectEvent(() => onUnavailable());
  useEffect(() => {
    if (isDisabled) reportUnavailable();
  }, [isDisabled]);

  const isOpen = (open || isFrameDebugEnabled()) && target !== null;
  useBackHandler(isOpen && !isDisabled, onClose);
  const follow = useEffectEvent(() => runtime.follow({ target, open: isOpen }));
  useEffect(() => follow(), [runtime, role, pagePath, isOpen]);

  const article = useArticle(page, pagePath);
  useEffect(() => {
    if (role && pagePath) highlights.show(article, role, pagePath);
  }, [highlights, article, role, pagePath]);

  const addQuote = (anchor: EditAnchor) => {
    if (!target) return;
    const quote = quoteOf(anchor, target);
    const draft = appendQuote(runtime.store.getState().roles[target.role]?.draft ?? emptyDraft(), quote);
    if (!draft) return onToast(`一次最多引用 ${MAX_QUOTES} 段`);
    runtime.updateDraft(draft);
    highlights.add(quote);
    if (!open) {
      if (article) keepPassageInPlace(article, page.scroller(), anchor);
      onOpen();
    }
    runtime.focusTextField();
    onToast('已引用到对话');
  };
  return (
    <>
      {readOnly || !target || isDisabled || !article ? null : (
        <SelectionBar
          article={article}
          isHighlighted={highlights.isHighlighted}
          onQuote={addQuote}
          onHighlight={(anchor) => highlights.add(quoteOf(anchor, target))}
          onUnhighlight={highlights.removeAt}
        />
      )}
      {isOpen && !isDisabled ? (
        <EditChatSidebar {...props} runtime={runtime} onClose={onClose} onQuoteRemove={highlights.remove} />
      ) : null}
    </>
  );
}
