import { memo } from 'react';
import { useChatView, type MessageRowProps } from '../chat-view';
import { AnswerMessage } from './AnswerMessage';
import { MessageErrorBoundary } from './MessageErrorBoundary';
import { SelectableRow } from './selection/SelectableRow';
import { QuestionMessage } from './QuestionMessage';

function Row(row: MessageRowProps) {
  // True while an image of the chat is rendered.
  const { exportMode } = useChatView();
  const content = row.message.type === 'USER' ? <QuestionMessage {...row} /> : <AnswerMessage {...row} />;
  return exportMode ? content : <SelectableRow message={row.message}>{content}</SelectableRow>;
}

const MessageBubbleComponent = (row: MessageRowProps) => (
  <MessageErrorBoundary message={row.message}>
    <Row {...row} />
  </MessageErrorBoundary>
);
/** One message of a chat. Memoised, so that it does not render while scrolling. */
export const MessageBubble = memo(MessageBubbleComponent);
