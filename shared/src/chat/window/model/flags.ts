import {
  CHAT_OUTLINE_EMBEDDED_INSET,
  CHAT_OUTLINE_MIN_CONTENT_WIDTH,
  CHAT_OUTLINE_MIN_EMBEDDED_WIDTH,
  CASE_PREVIEW_BODY_BOTTOM_INSET,
  CHAT_WINDOW_MAX_WIDTH,
  INVERTED_CHAT_LIST_COMPOSER_CLEARANCE_GAP,
  INVERTED_CHAT_LIST_INTERRUPT_CLEARANCE_FALLBACK,
  COMPACT_BALL_SIZE,
  OFFERS_MARGIN,
} from '@/design/values/chat-layout';
import type { MessageSource } from './message-source';

export const CHAT_DESKTOP_HEADER_HEIGHT = 48;
const MOBILE_CHAT_HEADER_MIN_HEIGHT = 70;
const GAP_BELOW_HEADER = 16;
const OUTLINE_WIDTH = 24;
export const SIDE_GAP = 16;
const MIN_BOTTOM_SPACE = 220;
/** Gaps from the composer to the notices, and from them to the text, in px. */
const NOTICES_MARGIN = 32;
/** Width of the promotions with their gaps, in px. */
const OFFERS_WIDTH = OFFERS_MARGIN + COMPACT_BALL_SIZE + 8;

/** All inputs that determine what a window shows. */
export interface WindowFacts {
  mode: 'normal' | 'sharing';
  isPhone: boolean;
  /** The page runs in a browser, not in the desktop client. */
  isPlainWebPage: boolean;
  isAuthed: boolean;
  hideHeader: boolean;
  isCasePreview: boolean;
  isEmbedded: boolean;
  allowKbBanner: boolean;
  canReuseCase: boolean;
  phase: MessageSource['phase'];
  /** The chat was deleted, so nothing can be sent. */
  isDeleted: boolean;
  chatId: number;
  chatOwner: string | null;
  agentId: number | null;
  /** The signed-in user; null while unknown. */
  userId: string | null;
  isOrgMember: boolean;
  /** False while unknown. */
  hasOpenSurvey: boolean;
  isSelectingForFavorite: boolean;
  isFavoriteView: boolean;
  isSelectingForShare: boolean;
  isPreviewOpen: boolean;
  isPanelOpen: boolean;
  contentWidth: number;
  hasOpenQuestion: boolean;
  /** 0 before the first measurement. */
  composerHeight: number;
  /** 0 if there are no notices over the chat. */
  noticesHeight: number;
}

/** An unknown owner or user counts as the user's own chat. */
export const isOwnChat = ({
  chatId,
  chatOwner,
  userId,
}: Pick<WindowFacts, 'chatId' | 'chatOwner' | 'userId'>) =>
  !(chatId > 0) || !chatOwner || !userId || chatOwner === userId;

/** The visible parts of the window and its spacing. Components read these flags instead of the stores. */
export type WindowFlags = ReturnType<typeof deriveWindowFlags>;

export function deriveWindowFlags(facts: WindowFacts) {
  const isSharing = facts.mode === 'sharing';
  const isSavedChat = facts.chatId > 0;
  const hasMessages = facts.phase === 'ready';
  const isEmpty = facts.phase === 'empty';
  const ownChat = isOwnChat(facts);
  /** Messages are being selected, or a saved favourite is open. */
  const isSelecting = facts.isSelectingForFavorite || facts.isFavoriteView || facts.isSelectingForShare;
  const isAgentEmptyChat = isEmpty && facts.agentId !== null && !isSharing && !isSelecting && ownChat;
  const isLanding = isEmpty && !isAgentEmptyChat;
  const showHeader =
    !facts.hideHeader &&
    (facts.isCasePreview ||
      !isEmpty ||
      // Lets the user delete a favourite whose messages are gone.
      (!isSharing && (facts.isFavoriteView ? isSavedChat : facts.agentId !== null)));
  const isPanelDisabled = facts.isEmbedded || (!isSharing && (isLanding || facts.isPreviewOpen));
  const hidesExtras = isSelecting || (facts.isPanelOpen && !isPanelDisabled);
  const hasPromotions = !hidesExtras && !isSharing && !facts.isEmbedded && !facts.hideHeader;
  const isUserKnown = facts.userId !== null;
  const showOutline =
    !facts.isPhone &&
    !isSelecting &&
    !isSharing &&
    hasMessages &&
    facts.contentWidth >=
      (facts.isEmbedded ? CHAT_OUTLINE_MIN_EMBEDDED_WIDTH : CHAT_OUTLINE_MIN_CONTENT_WIDTH);
  const caseBar = facts.canReuseCase ? 'reuse' : isSharing ? 'toChat' : null;

  const leftInset = !showOutline
    ? 0
    : facts.isEmbedded
      ? CHAT_OUTLINE_EMBEDDED_INSET
      : getOutlineInset(facts);
  return {
    ownChat,
    isSelecting,
    isAgentEmptyChat,
    isLanding,
    isPanelDisabled,
    disableWalkit: facts.isEmbedded || isSharing,
    showHeader,
    showGuestBanner: !facts.isAuthed && !isSharing && !facts.hideHeader,
    showKbBanner: facts.allowKbBanner && facts.isAuthed,
    showComposer: !isSelecting && !isSharing && ownChat && !facts.isDeleted,
    showOutline,
    // Phones have no list of favourites: there this toolbar leaves them, even if none is open.
    showSelectionToolbar: isSelecting && (facts.isPhone || isSavedChat),
    caseBar,
    offersMemberGift: facts.isAuthed && !hidesExtras && !isSharing && !facts.isEmbedded,
    promotions: {
      /** The card about new features. */
      showMembership: hasPromotions && isUserKnown,
      showInvite:
        hasPromotions && isUserKnown && !facts.isOrgMember && facts.isPlainWebPage && !facts.isPhone,
      showSurvey: hasPromotions && isUserKnown && !facts.isOrgMember && facts.hasOpenSurvey,
      showQr: hasPromotions,
    },
    /** Free space around the messages, in px. */
    room: {
      above: caseBar ? CASE_PREVIEW_BODY_BOTTOM_INSET : getTopSpace(facts, showHeader),
      below: caseBar ? CASE_PREVIEW_BODY_BOTTOM_INSET : getBottomSpace(facts),
      left: leftInset,
      /** Shortens the lines of text, not their column. */
      right: hasPromotions && !facts.isPhone ? getOffersInset(facts.contentWidth - leftInset) : 0,
    },
  } as const;
}

function getTopSpace(facts: WindowFacts, showHeader: boolean): number {
  if (facts.isPhone) return isOwnChat(facts) ? 0 : MOBILE_CHAT_HEADER_MIN_HEIGHT + GAP_BELOW_HEADER;
  return showHeader ? CHAT_DESKTOP_HEADER_HEIGHT + GAP_BELOW_HEADER : 0;
}

/** Returns the left inset if the column has no margin for the outline. */
const getOutlineInset = ({ contentWidth }: WindowFacts): number =>
  contentWidth < CHAT_WINDOW_MAX_WIDTH + 2 * (OUTLINE_WIDTH + SIDE_GAP) ? OUTLINE_WIDTH : 0;

/** Returns the right inset if the promotions would cover the text. */
const getOffersInset = (width: number): number =>
  Math.max(0, OFFERS_WIDTH - Math.max(SIDE_GAP, (width - CHAT_WINDOW_MAX_WIDTH) / 2));

/** Questions, files and long texts make the composer taller than the default space. */
function getBottomSpace({ hasOpenQuestion, composerHeight, noticesHeight }: WindowFacts): number {
  const unmeasured = hasOpenQuestion ? INVERTED_CHAT_LIST_INTERRUPT_CLEARANCE_FALLBACK : 0;
  const needed = composerHeight ? composerHeight + INVERTED_CHAT_LIST_COMPOSER_CLEARANCE_GAP : unmeasured;
  // Answers must also end above the notices.
  const neededByNotices = noticesHeight && composerHeight + noticesHeight + NOTICES_MARGIN;
  return Math.max(MIN_BOTTOM_SPACE, needed, neededByNotices);
}
