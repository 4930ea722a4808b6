import {
  parseMessageAction,
  type ActionChatCard,
  type ActionCompanyBasic,
  type ChatCardAction,
  type ChatMessageAction,
  type CompanyBasicAction,
  type TendataAction,
} from './message-actions';

/** What is read of a chat message here. */
export interface MessageWithActions<Id = unknown, ChatId = unknown> {
  id: Id;
  chat_id: ChatId;
  actions?: readonly string[] | null;
}

const actionsOf = <Type extends ChatMessageAction['type']>(
  { actions }: Pick<MessageWithActions, 'actions'>,
  type: Type,
) =>
  (actions ?? [])
    .map(parseMessageAction)
    .filter((action): action is Extract<ChatMessageAction, { type: Type }> => action?.type === type);

/** The card's id, where it has one that reads as a number. */
function cardId({ id }: ActionChatCard): number | null {
  const number = id === null || id === undefined || id === '' ? Number.NaN : Number(id);
  return Number.isFinite(number) ? number : null;
}

/** A message shows one prospect list: its first usable one. */
export const extractChatCardActionFromMessage = (
  message: Pick<MessageWithActions, 'actions'>,
): ChatCardAction | null => actionsOf(message, 'chat_card').find(({ card }) => cardId(card) !== null) ?? null;

export function extractCompanyBasicActionsFromMessage(
  message: Pick<MessageWithActions, 'actions'>,
): CompanyBasicAction[] {
  const seen = new Set<number>();
  return actionsOf(message, 'company_basic').filter(
    ({ companyBasic: { id } }) => !seen.has(id) && seen.add(id),
  );
}

export const extractTendataActionsFromMessage = (
  message: Pick<MessageWithActions, 'actions'>,
): TendataAction[] => actionsOf(message, 'tendata').toSorted((one, other) => one.index - other.index);

/** Every prospect list of a chat once, under the message that first brought it. */
export function collectChatCardActions<Id, ChatId>(messages: readonly MessageWithActions<Id, ChatId>[]) {
  const found = new Map<number | null, { messageId: Id; chatId: ChatId; card: ActionChatCard }>();
  for (const message of messages) {
    const card = extractChatCardActionFromMessage(message)?.card;
    if (!card || found.has(cardId(card))) continue;
    found.set(cardId(card), { messageId: message.id, chatId: message.chat_id, card });
  }
  return [...found.values()];
}

/** Every analysed company of a chat once, with its position among its message's analyses. */
export function collectCompanyBasicActions<Id, ChatId>(messages: readonly MessageWithActions<Id, ChatId>[]) {
  const found = new Map<
    number,
    { messageId: Id; chatId: ChatId; actionIdx: number; companyBasic: ActionCompanyBasic }
  >();
  for (const message of messages) {
    for (const [actionIdx, { companyBasic }] of extractCompanyBasicActionsFromMessage(message).entries()) {
      if (found.has(companyBasic.id)) continue;
      found.set(companyBasic.id, { messageId: message.id, chatId: message.chat_id, actionIdx, companyBasic });
    }
  }
  return [...found.values()];
}
