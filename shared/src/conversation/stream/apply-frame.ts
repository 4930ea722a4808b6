import { textOrEmpty } from '@/platform/read-value';
import type { ChatMessage } from '../types';
import { sameId } from '../messages/chat-id';
import { findLastMessageIndex, replaceAt } from '../messages/find-message';
import { mergeChatMessageFilesPreferOrigin } from '../messages/merge-message-files';
import { readInterrupt } from '../messages/read-message';
import { isSameQuestion, isUnsent, findStoredCopies } from '../messages/unsent-messages';
import { appendBufferedChunkText } from './append-chunk';
import { applyResultFrame } from './apply-result-frame';
import { asMessage, asRecord, type Frame } from './frame';
import { isWithdrawn, mergeResponseMessage, newAnswer } from './response-message';

/** Only this many latest messages are searched for the answer of a credit frame. */
const CREDIT_SEARCH_DEPTH = 3;

/**
 * Returns the chat's messages after a frame, or the same list if the frame changes nothing. `StreamEvent` explains the
 * short frame types.
 */
export function applyFrame(messages: ChatMessage[], frame: Frame): ChatMessage[] {
  const { target, v } = frame;
  switch (frame.type) {
    case 'f':
      return writeAnswer(messages, frame, (message, text) => ({
        ...message,
        message: appendBufferedChunkText(message.message ?? '', text, frame.eventId),
        thinking: false,
        tool_generating: false,
        tool_text: '',
      }));
    case 'i':
      return writeAnswer(messages, frame, (message, text) => ({
        ...message,
        status: appendBufferedChunkText(message.status ?? '', text, frame.eventId),
        thinking: message.status ? (message.thinking ?? false) : true,
      }));
    case 't':
      return changeAnswer(messages, frame, (message) => ({
        ...message,
        tool_generating: true,
        tool_text: appendBufferedChunkText(message.tool_text ?? '', textOrEmpty(v), frame.eventId),
      }));
    case 'query_message':
      return confirmQuestion(messages, frame);
    case 'response_message':
      return receiveAnswer(messages, frame);
    case 'stopped':
      return changeAnswer(messages, frame, (message) => ({
        ...message,
        type: 'CANCELLED',
        thinking: false,
        isGenerating: false,
      }));
    case 'e':
    case 'violation':
      return replaceAt(messages, findLastMessageIndex(messages, target), (message) =>
        message.type === 'USER'
          ? message
          : withdraw(message, frame.type === 'e' ? 'ERROR' : 'VIOLATION', textOrEmpty(v)),
      );
    case 'interrupt':
      return changeAnswer(messages, frame, (message) => addInterrupt(message, v));
    case 'credit':
      return addCredit(messages, frame);
    case 'bind':
      return changeAnswer(messages, frame, (message) => ({ ...message, bind_needed: true }));
    default:
      return applyResultFrame(messages, frame);
  }
}

type Change = (message: ChatMessage) => ChatMessage;
const unlessWithdrawn =
  (change: Change): Change =>
  (message) =>
    isWithdrawn(message) ? message : change(message);

const changeAnswer = (messages: ChatMessage[], { target }: Frame, change: Change): ChatMessage[] =>
  replaceAt(messages, findLastMessageIndex(messages, target), unlessWithdrawn(change));

/** Writes answer or progress text, and creates the answer if its own frame has not arrived. */
function writeAnswer(
  messages: ChatMessage[],
  frame: Frame,
  write: (message: ChatMessage, text: string) => ChatMessage,
): ChatMessage[] {
  const text = textOrEmpty(frame.v);
  if (frame.target === null || !text) return messages;
  if (findLastMessageIndex(messages, frame.target) >= 0) {
    return changeAnswer(messages, frame, (message) => write(message, text));
  }
  return [...messages, write(newAnswer(frame.target, frame), text)];
}

/** Replaces the local copy of the user's message with the service's. */
function confirmQuestion(messages: ChatMessage[], frame: Frame): ChatMessage[] {
  const { v, chatId, waitingMessageId, isResumed } = frame;
  const stored = asMessage(v);
  if (!stored) return messages;
  // A resumed answer may belong to a message sent elsewhere, while the local one was lost.
  const isWaiting = (message: ChatMessage) =>
    Boolean(waitingMessageId) &&
    sameId(message.id, waitingMessageId) &&
    !sameId(message.id, stored.id) &&
    (!isResumed || isSameQuestion(message, stored as ChatMessage));
  const waiting = messages.find(isWaiting) ?? findByContent(messages, stored as ChatMessage);
  const others = waiting ? messages.filter((message) => message !== waiting) : messages;
  const isLoaded = findLastMessageIndex(others, stored.id) >= 0;
  if (isLoaded) return others;
  const copy = {
    type: 'USER',
    message: waiting?.message ?? '',
    ...stored,
    chat_id: chatId,
    files: mergeChatMessageFilesPreferOrigin(stored.files, waiting?.files),
  } as ChatMessage;
  // The copy stays in place: if frames arrive out of order, the answer already follows.
  return waiting ? messages.with(messages.indexOf(waiting), copy) : [...messages, copy];
}

/**
 * Finds the local copy of a stored message by its content and place. Its id is unknown after a restart, or if another window has
 * sent it.
 */
function findByContent(messages: ChatMessage[], stored: ChatMessage): ChatMessage | undefined {
  const storedMessages = [...messages.filter((message) => !isUnsent(message)), stored];
  const [localCopy] = findStoredCopies(messages, storedMessages).keys();
  return localCopy;
}

function receiveAnswer(messages: ChatMessage[], frame: Frame): ChatMessage[] {
  const received = asMessage(frame.v);
  if (!received) return messages;
  const index = findLastMessageIndex(messages, received.id);
  if (index < 0)
    return [
      ...messages,
      { ...newAnswer(received.id, frame), thinking: true, ...received, chat_id: frame.chatId },
    ];
  return replaceAt(
    messages,
    index,
    unlessWithdrawn((message) => mergeResponseMessage(message, received)),
  );
}

/** Marks an answer as failed or withdrawn. An error without a text keeps the text received so far. */
const withdraw = (message: ChatMessage, type: 'ERROR' | 'VIOLATION', text: string): ChatMessage => ({
  ...message,
  type,
  message: text || (type === 'ERROR' ? message.message : ''),
  thinking: false,
  isGenerating: false,
});

function addInterrupt(message: ChatMessage, value: unknown): ChatMessage {
  const interrupt = readInterrupt(value);
  if (!interrupt) return message;
  const { approval_id } = interrupt;
  const interrupts = message.interrupts ?? [];
  const isKnown = approval_id && interrupts.some((other) => other && sameId(other.approval_id, approval_id));
  return isKnown ? message : { ...message, interrupts: [...interrupts, interrupt] };
}

function addCredit(messages: ChatMessage[], { v, target }: Frame): ChatMessage[] {
  const bill = asRecord(v);
  const index = findLastMessageIndex(messages, bill?.['message_id'] ?? target);
  if (!bill || index < messages.length - CREDIT_SEARCH_DEPTH) return messages;
  const details = bill['points_details'];
  return replaceAt(messages, index, (message) => ({
    ...message,
    total_points: textOrEmpty(bill['total_points']),
    ...(Array.isArray(details) ? { points_details: details as { title: string; points: number }[] } : {}),
  }));
}
