import { Globe } from 'lucide-react';
import { extractTendataActionsFromMessage } from '@/conversation/results/actions';
import type { TendataMessageAction } from '@/conversation/types';
import { resolveTendataCompanyName } from '@/design/values/customs-record';
import { emitCrossPlatformEvent } from '@/platform/events';
import { CardFrame } from './CardFrame';
import { customsText } from './card-texts';
import type { ResultKind } from './kinds';

/** The customs records of an answer. */
export const customs: ResultKind<TendataMessageAction> = {
  find: (answer) =>
    extractTendataActionsFromMessage(answer).map((action, index) => ({ key: `customs-${index}`, action })),
  Card: ({ action, onPress }) => (
    <CardFrame kind="customs" icon={Globe} text={customsText(action)} onPress={onPress} />
  ),
  open: (action, { chatId, message }) =>
    emitCrossPlatformEvent('chat:tendataSidebarOpen', {
      chatId,
      messageId: String(message.id),
      title: `${resolveTendataCompanyName(action)}的海关数据`,
    }),
};
