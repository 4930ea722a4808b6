import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import { useAuthContext } from '@/core/auth';
import { useStepIn } from '@/design/overlay';
import type { EditPanelProps } from '../../slots';
import { isFrameDebugEnabled } from '../frame-log';
import type { PublishedFrame } from '../journal/frames';
import type { EditAnchor } from '../quotes/anchor';
import { MAX_QUOTES, withQuote } from '../quotes/draft';
import { createPageHighlights, type PageHighlights } from '../quotes/page-highlights';
import { emptyDraft, type EditQuote } from '../quotes/quote';
import { keepFor } from '../session/keep';
import { roleOfRoute, type EditRoleTarget } from '../roles';
import type { EditSession } from '../session/contract';
import { createEditSession } from '../session/create-edit-session';
import { keepInPlace } from './keep-in-place';
import { SelectionBar } from './SelectionBar';
import { Sidebar } from './Sidebar';
import { useArticle } from './use-article';

/** Publications that follow closely upon each other are read together. */
const REFRESH_MS = 200;

interface Editing {
  session: EditSession;
  highlights: PageHighlights;
}

/** Changes the page beside it by talk. Closed, it still offers to quote what is selected there. */
export function EditPanel(props: EditPanelProps) {
  const userId = useAuthContext((state) => state.authData?.userId ?? '');
  const owner = props.ownerUserId || userId;
  const [editing, setEditing] = useState<Editing | null>(null);

  const toast = useEffectEvent((text: string) => props.onToast(text));
  const refresh = useEffectEvent(() => props.page.refresh());
  const shownRole = useEffectEvent(() => roleOfRoute(props.route, props.overview)?.role);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const session = createEditSession({
      keep: keepFor(owner),
      toast: (text) => toast(text),
      onPublished: ({ role, kind }: PublishedFrame) => {
        const about = kind ?? role;
        if (about && about !== shownRole()) return;
        clearTimeout(timer);
        timer = setTimeout(() => refresh(), REFRESH_MS);
      },
    });
    const highlights = createPageHighlights(owner);
    setEditing({ session, highlights });
    return () => {
      clearTimeout(timer);
      session.dispose();
      highlights.dispose();
    };
  }, [owner]);
  return editing ? <Panel {...props} {...editing} /> : null;
}

const quoteOf = (anchor: EditAnchor, { role, pagePath }: EditRoleTarget): EditQuote => ({
  ...anchor,
  role,
  pagePath: pagePath ?? '',
});

function Panel({ session, highlights, ...props }: EditPanelProps & Editing) {
  const { route, overview, open, page, readOnly, onOpen, onClose, onToast, onUnavailable } = props;
  const target = roleOfRoute(route, overview);
  const { role, pagePath = null, pageLabel, editable } = target ?? {};
  const [focus, setFocus] = useState(0);
  const isDisabled = useStore(session.store, (state) => state.disabled);
  const told = useEffectEvent(() => onUnavailable());
  useEffect(() => {
    if (isDisabled) told();
  }, [isDisabled]);

  const isOpen = (open || isFrameDebugEnabled()) && editable === true;
  useStepIn(isOpen && !isDisabled, onClose);
  const follow = useEffectEvent(() => session.follow({ target, open: isOpen }));
  useEffect(() => follow(), [session, role, pagePath, pageLabel, editable, isOpen]);

  const article = useArticle(page, pagePath);
  useEffect(() => {
    if (role && pagePath) highlights.show(article, role, pagePath);
  }, [highlights, article, role, pagePath]);

  const quote = (anchor: EditAnchor) => {
    if (!target) return;
    const passage = quoteOf(anchor, target);
    const draft = withQuote(session.store.getState().roles[target.role]?.draft ?? emptyDraft(), passage);
    if (!draft) return onToast(`一次最多引用 ${MAX_QUOTES} 段`);
    session.updateDraft(draft);
    highlights.add(passage);
    if (!open) {
      if (article) keepInPlace(article, page.scroller(), anchor);
      onOpen();
    }
    setFocus((now) => now + 1);
    onToast('已引用到对话');
  };
  return (
    <>
      {readOnly || !editable || isDisabled ? null : (
        <SelectionBar
          article={() => article}
          isMarked={highlights.isMarked}
          onQuote={quote}
          onMark={(anchor) => target && highlights.add(quoteOf(anchor, target))}
          onUnmark={highlights.clearAt}
        />
      )}
      {isOpen && !isDisabled ? (
        <Sidebar
          {...props}
          session={session}
          focus={focus}
          onClose={onClose}
          onQuoteRemoved={highlights.remove}
        />
      ) : null}
    </>
  );
}
