import { withdrawDraft, type Draft, type DraftPlaces } from './draft';

/** A refused message that stands both in its chat, where it can be sent again, and in the composer. */
export interface ReturnedDraft {
  /** Sent from the composer instead: the refused copy goes. */
  replace(chatId: number, text: string): void;
}

/** Ties the two together: whichever of them is sent, the other disappears, as long as it still says the same. */
export function followReturned(
  places: DraftPlaces,
  chatId: number,
  messageId: string,
  draft: Draft,
): ReturnedDraft {
  const { chat, navigation } = places;
  const { getMessage, subscribeToMessage, setMessages } = chat.getState();
  const says = (text: string) => text.trim() === draft.text.trim();

  const stop = subscribeToMessage(chatId, messageId, () => {
    if (getMessage(chatId, messageId)?.failed) return;
    stop();
    if (says(navigation.getState().chatInput)) withdrawDraft(places, draft);
  });
  return {
    replace(inChat, text) {
      stop();
      if (inChat !== chatId || !says(text)) return;
      setMessages(chatId, (messages) =>
        messages.filter(({ id, failed }) => !failed || String(id) !== messageId),
      );
    },
  };
}
