import { memo, useMemo } from 'react';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { copySelected } from '@/design/markdown/copy-selection';
import { useIsPhone, useScreenFlag, type ScreenInfo } from '@/design/theme';
import { useRevealedAnswer } from '@/conversation/reveal/use-smooth-streaming-text';
import type { ChatMessage } from '@/conversation/types';
import { useChatView } from '../../chat-view';
import { InlineQuestion } from '../InlineQuestion';
import { textOrEmpty } from '@/platform/read-value';
import styles from './answer.module.css';
import { buildMessageWithInterruptsNodes, readAnswerItems } from './anchors';
import { ResultCard } from './ResultCard';

const isVerySmall = ({ width }: ScreenInfo): boolean => width < 400;

/** The text of an answer with its results and questions at their positions. */
export const MessageWithInterrupts = memo(function MessageWithInterrupts({
  message,
  isStreaming,
}: {
  message: ChatMessage;
  /** True for the newest answer while it streams. */
  isStreaming: boolean;
}) {
  const { chatId, mode, exportMode } = useChatView();
  const isPhone = useIsPhone();
  const isVerySmallScreen = useScreenFlag(isVerySmall);
  const text = textOrEmpty(message.message);
  const isAnimated = isStreaming && message.type === 'SYSTEM' && mode === 'normal' && !exportMode;
  const { displayContent } = useRevealedAnswer({
    targetContent: text,
    enabled: isAnimated && text !== '',
    isStreaming,
    messageId: message.id,
  });
  const { actions, interrupts, status } = message;
  // Memoised: results can have thousands of records, so they are not parsed on each step of the typing
  // animation.
  const items = useMemo(() => readAnswerItems(actions, interrupts, status), [actions, interrupts, status]);
  const displayMessage = isAnimated ? displayContent : text;
  const parts = buildMessageWithInterruptsNodes(items, displayMessage);
  if (!parts.length) return null;
  return (
    <div data-select-all className={styles.body} onCopy={copySelected}>
      {parts.map((part) => {
        if (part.kind === 'text') {
          return (
            <div key={part.key} className={styles.text}>
              <StreamMarkdownWrapper
                content={part.text}
                isVerySmallScreen={isVerySmallScreen}
                fontSize={isPhone ? 14 : 16}
                mode={mode}
                deferMermaidRender={isStreaming}
              />
            </div>
          );
        }
        if (part.kind !== 'interrupt') return <ResultCard key={part.key} item={part} message={message} />;
        return (
          <InlineQuestion
            key={part.key}
            messageId={message.id}
            chatId={message.chat_id ?? chatId}
            index={part.interruptIndex}
            payload={part.payload}
          />
        );
      })}
    </div>
  );
});
