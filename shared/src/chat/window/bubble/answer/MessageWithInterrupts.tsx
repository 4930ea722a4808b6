import { memo, useMemo } from 'react';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { copySelected } from '@/design/markdown/copy-selection';
import { useIsPhone, useScreenFlag, type ScreenInfo } from '@/design/theme';
import { useRevealedAnswer } from '@/conversation/reveal/use-smooth-streaming-text';
import type { ChatMessage } from '@/conversation/types';
import { useChatView } from '../../chat-view';
import { InterruptPlace } from '../InterruptPlace';
import { textOf } from '@/platform/text-of';
import styles from './answer.module.css';
import { buildMessageWithInterruptsNodes, readAnswerItems } from './anchors';
import { ResultCard } from './ResultCard';

const isVerySmall = ({ width }: ScreenInfo): boolean => width < 400;

/** An answer's text with its results and questions in their places. */
export const MessageWithInterrupts = memo(function MessageWithInterrupts({
  message,
  isArriving,
}: {
  message: ChatMessage;
  /** The newest answer, while the service writes it. */
  isArriving: boolean;
}) {
  const { chatId, mode, exportMode } = useChatView();
  const isPhone = useIsPhone();
  const isVerySmallScreen = useScreenFlag(isVerySmall);
  const written = textOf(message.message);
  const isTyped = isArriving && message.type === 'SYSTEM' && mode === 'normal' && !exportMode;
  const { displayContent } = useRevealedAnswer({
    targetContent: written,
    enabled: isTyped && written !== '',
    isStreaming: isArriving,
    messageId: message.id,
  });
  const { actions, interrupts, status } = message;
  // Results may carry thousands of records: they are read when they change, not with every step of the typing.
  const items = useMemo(() => readAnswerItems(actions, interrupts, status), [actions, interrupts, status]);
  const displayMessage = (isTyped && displayContent) || written;
  const parts = buildMessageWithInterruptsNodes(items, displayMessage);
  if (!parts.length) return null;
  return (
    <div data-reading className={styles.body} onCopy={copySelected}>
      {parts.map((part) => {
        if (part.kind === 'text') {
          return (
            <div key={part.key} className={styles.text}>
              <StreamMarkdownWrapper
                content={part.text}
                isVerySmallScreen={isVerySmallScreen}
                fontSize={isPhone ? 14 : 16}
                mode={mode}
                deferMermaidRender={isArriving}
              />
            </div>
          );
        }
        if (part.kind !== 'interrupt') return <ResultCard key={part.key} item={part} message={message} />;
        return (
          <InterruptPlace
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
