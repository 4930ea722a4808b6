import { memo } from 'react';
import type { ChatMessage } from '@/conversation/types';
import { RESULT_KINDS, type ResultKind } from '../../../cards/results/kinds';
import { useChatView } from '../../chat-view';
import type { AnswerItem } from './anchors';

interface Props {
  item: AnswerItem & { kind: 'result' };
  message: ChatMessage;
}

/** Card of one result. Does not render while the text around it grows. */
export const ResultCard = memo(
  function ResultCard({ item: { action }, message }: Props) {
    const view = useChatView();
    const kind: ResultKind = RESULT_KINDS[action.type];
    const place = { message, chatId: message.chat_id ?? view.chatId, view };
    return <kind.Card {...place} action={action} onPress={() => kind.open(action, place)} />;
  },
  (before, after) =>
    before.item === after.item &&
    before.message.id === after.message.id &&
    before.message.type === after.message.type &&
    before.message.chat_id === after.message.chat_id,
);
