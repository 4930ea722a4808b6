import type { ReactNode } from 'react';
import type { ChatMessage, ChatMessageAction } from '@/conversation/types';
import type { ChatView } from '../../window/chat-view';
import { company } from './company';
import { customs } from './customs';
import { prospectList } from './prospect-list';
import { report } from './report';

/** The answer that a card belongs to. */
export interface CardPlace {
  message: ChatMessage;
  chatId: number;
  view: ChatView;
}

/** A kind of result: which ones an answer shows, their card, and what a press on it opens. */
export interface ResultKind<Action extends ChatMessageAction = ChatMessageAction> {
  /** The key is stable and unique within the answer. `index` replaces the action's own position in the text. */
  find(answer: Pick<ChatMessage, 'actions'>): { key: string; action: Action; index?: number }[];
  Card(props: CardPlace & { action: Action; onPress(): void }): ReactNode;
  /** Emits one of the `ResultEvents`, unless the surrounding screen shows the result itself. */
  open(action: Action, place: CardPlace): void;
}

/** All kinds, in the order of their cards at the same position. */
export const RESULT_KINDS: {
  [Type in ChatMessageAction['type']]: ResultKind<Extract<ChatMessageAction, { type: Type }>>;
} = { report, chat_card: prospectList, company_basic: company, tendata: customs };
