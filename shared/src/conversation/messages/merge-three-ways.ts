import type { ChatMessage } from '../types';
import { mergeChatMessageFilesPreferOrigin } from './merge-message-files';
import { mergeInterrupts } from './merge-interrupts';
import { mergeServerMessage } from './merge-server-message';
import { hasSameContent } from './same-content';
import { findStoredCopies, isUnsent } from './unsent-messages';

export interface MergeInput {
  /** The chat's messages when the request was sent. */
  atRequest: ChatMessage[];
  /** The messages to merge in: the service's response, or the device's copy. */
  incomingMessages: ChatMessage[];
  /** The chat's messages now. */
  current: ChatMessage[];
  /** Whether the local text of an answer must stay, for example because its stream continues there. */
  keepsLocalText(id: string): boolean;
}

const byId = (messages: ChatMessage[]) => new Map(messages.map((message) => [String(message.id), message]));

/**
 * Merges the service's messages with changes made here during the request: deleted messages stay deleted, new
 * and unsent ones stay, changed fields keep their change, and a streaming answer keeps its text.
 */
export function mergeServerDataWithMemory({
  atRequest,
  incomingMessages,
  current,
  keepsLocalText,
}: MergeInput): ChatMessage[] {
  const atRequestById = byId(atRequest);
  const localById = byId(current);
  const storedCopies = findStoredCopies(current, incomingMessages);
  const unsentOriginals = new Map([...storedCopies].map(([unsent, copy]) => [copy, unsent]));

  const merged = incomingMessages.flatMap((incoming): ChatMessage[] => {
    const id = String(incoming.id);
    const local = localById.get(id);
    if (local) {
      const next = keepsLocalText(id)
        ? { ...withoutStreamedTexts(incoming), ...local, id: incoming.id, ...missingResults(local, incoming) }
        : { ...mergeServerMessage(incoming, local), ...changesSince(atRequestById.get(id), local) };
      // Unchanged messages keep their identity, so their rows do not re-render.
      return [hasSameContent(next, local) ? local : next];
    }
    const wasDeletedHere = atRequestById.has(id);
    if (wasDeletedHere) return [];
    const original = unsentOriginals.get(incoming);
    return [original ? withOriginalFiles(incoming, original) : incoming];
  });

  const listed = byId(incomingMessages);
  const isLocalOnly = (message: ChatMessage) => {
    const id = String(message.id);
    if (listed.has(id) || storedCopies.has(message)) return false;
    const isNew = !atRequestById.has(id);
    // Other messages that the response lacks were deleted at the service.
    return isNew || isUnsent(message) || keepsLocalText(id);
  };
  return insertInPlace(merged, current, isLocalOnly);
}

/** Removes texts that are still to be streamed: the stream would append them to the service's copy a second time. */
function withoutStreamedTexts(incoming: ChatMessage): ChatMessage {
  const { status: _status, report_preview_markdown: _preview, tool_text: _tool, ...rest } = incoming;
  return rest;
}

/** The results that the local copy of a running answer may lack after a restart. */
function missingResults(local: ChatMessage, incoming: ChatMessage): Partial<ChatMessage> {
  const interrupts = mergeInterrupts(local.interrupts, incoming.interrupts);
  const lacksActions = (incoming.actions?.length ?? 0) > (local.actions?.length ?? 0);
  return { ...(interrupts ? { interrupts } : {}), ...(lacksActions ? { actions: incoming.actions } : {}) };
}

const withOriginalFiles = (incoming: ChatMessage, original: ChatMessage): ChatMessage =>
  original.files?.length
    ? { ...incoming, files: mergeChatMessageFilesPreferOrigin(incoming.files, original.files) }
    : incoming;

/** The fields that were changed here during the request. */
function changesSince(atRequest: ChatMessage | undefined, local: ChatMessage): Partial<ChatMessage> {
  const earlier = (atRequest ?? {}) as Record<string, unknown>;
  const changes = Object.entries(local).filter(([name, value]) => name !== 'id' && value !== earlier[name]);
  return Object.fromEntries(changes);
}

/** Inserts local messages after the neighbour that they follow here. */
function insertInPlace(
  merged: ChatMessage[],
  current: ChatMessage[],
  isLocalOnly: (message: ChatMessage) => boolean,
): ChatMessage[] {
  const result = [...merged];
  current.forEach((message, index) => {
    if (!isLocalOnly(message)) return;
    const present = new Set(result.map((other) => String(other.id)));
    const neighbour = current.slice(0, index).findLast((other) => present.has(String(other.id)));
    const neighbourIndex = neighbour
      ? result.findIndex((other) => String(other.id) === String(neighbour.id))
      : -1;
    result.splice(neighbourIndex < 0 ? result.length : neighbourIndex + 1, 0, message);
  });
  return result;
}
