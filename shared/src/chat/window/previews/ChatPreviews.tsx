import { useEffect, type ComponentType } from 'react';
import { useEventTracking } from '@/core/tracking';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { EventTrackingKeys } from '../../landing/event-tracking-keys';
import { CasePreview, LinkPreview, type CasePreviewItem } from '../slots';
import type { ChatWindowProps } from '../window-props';

export type Preview = { kind: 'case'; item: CasePreviewItem } | { kind: 'link'; url: string; title: string };

interface ChatPreviewsProps {
  preview: Preview;
  isPhone: boolean;
  /** Renders the chat of an example. Passed in, because `ChatWindow` imports this file. */
  ChatWindow: ComponentType<ChatWindowProps>;
  onClose(): void;
}

/** Previews opened from the landing page: an example chat in its own window, or a web page. */
export function ChatPreviews({ preview, isPhone, ChatWindow, onClose }: ChatPreviewsProps) {
  const setOpen = useNavigationUIContext((state) => state.setCasePreviewOpen);
  const { trackEvent } = useEventTracking();
  useEffect(() => {
    setOpen(true);
    return () => setOpen(false);
  }, [setOpen]);

  if (preview.kind === 'link') return <LinkPreview {...preview} isMobile={isPhone} onClose={onClose} />;
  const { id, title } = preview.item;
  // "做同款" is in the example's window. It closes the preview, which then calls this function.
  const fillComposer = (prompt: string) => {
    trackEvent(EventTrackingKeys.EXPLORE_CASE_PROMPT_USE, { id, title, source: 'preview' });
    emitCrossPlatformEvent('setPrebuildPrompt', { prompt, revealComposer: true });
  };
  return (
    <CasePreview
      item={preview.item}
      isMobile={isPhone}
      onClose={onClose}
      onReuse={fillComposer}
      renderChat={(conversation, sharing, { onReuse: closeAndReuse }) => (
        <ChatWindow
          mode="sharing"
          selectedConvo={conversation}
          isPhone={isPhone}
          // On phones, the preview has its own header.
          hideHeader={isPhone}
          casePreviewDesktopHeader={!isPhone}
          onCasePreviewReuse={closeAndReuse}
          {...(isPhone ? sharing : {})}
        />
      )}
    />
  );
}
