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
const ROOM_FOR_COMPOSER = 220;
/** From the composer to the notices above it, and from them to the text. */
const AROUND_NOTICES = 32;
/** What is on offer, with its distance from the edge and from the text. */
const OFFERS_WIDTH = OFFERS_MARGIN + COMPACT_BALL_SIZE + 8;

/** Everything that decides what a window draws, gathered from its inputs and the stores. */
export interface WindowFacts {
  mode: 'normal' | 'sharing';
  isPhone: boolean;
  /** A web page too narrow for the desktop layout's extras. */
  isNarrowPage: boolean;
  isPlainWebPage: boolean;
  isAuthed: boolean;
  hideHeader: boolean;
  isCasePreview: boolean;
  isEmbedded: boolean;
  allowKbBanner: boolean;
  canReuseCase: boolean;
  phase: MessageSource['phase'];
  /** It has been deleted: nothing can be sent. */
  isGone: boolean;
  chatId: number;
  chatOwner: string | null;
  agentId: number | null;
  /** The signed-in user; null while unknown. */
  userId: string | null;
  isOrgMember: boolean;
  /** The user is known not to have answered it yet. */
  hasOpenSurvey: boolean;
  isPickingFavorites: boolean;
  isFavoriteView: boolean;
  isPickingToShare: boolean;
  isPreviewOpen: boolean;
  isPanelOpen: boolean;
  contentWidth: number;
  hasOpenQuestion: boolean;
  /** 0 until it is measured. */
  composerHeight: number;
  /** 0 where none stand over the chat. */
  noticesHeight: number;
}

/** An owner or a user not known yet never makes a chat somebody else's. */
export const isOwnChat = ({
  chatId,
  chatOwner,
  userId,
}: Pick<WindowFacts, 'chatId' | 'chatOwner' | 'userId'>) =>
  !(chatId > 0) || !chatOwner || !userId || chatOwner === userId;

/** What the window draws; layouts read these and ask no store. */
export type WindowFlags = ReturnType<typeof deriveWindowFlags>;

export function deriveWindowFlags(facts: WindowFacts) {
  const isSharing = facts.mode === 'sharing';
  const isSavedChat = facts.chatId > 0;
  const hasMessages = facts.phase === 'ready';
  const isEmpty = facts.phase === 'empty';
  const ownChat = isOwnChat(facts);
  const isSelecting = facts.isPickingFavorites || facts.isFavoriteView || facts.isPickingToShare;
  const isAgentEmptyChat = isEmpty && facts.agentId !== null && !isSharing && !isSelecting && ownChat;
  const isLanding = isEmpty && !isAgentEmptyChat;
  const showHeader =
    !facts.hideHeader &&
    (facts.isCasePreview ||
      !isEmpty ||
      // What is left of an emptied favourite can be removed there.
      (!isSharing && (facts.isFavoriteView ? isSavedChat : facts.agentId !== null)));
  const isPanelDisabled = facts.isEmbedded || (!isSharing && (isLanding || facts.isPreviewOpen));
  const isAside = isSelecting || (facts.isPanelOpen && !isPanelDisabled);
  const hasPromotions = !isAside && !isSharing && !facts.isEmbedded && !facts.hideHeader;
  const isKnown = facts.userId !== null;
  const showOutline =
    !facts.isPhone &&
    !facts.isNarrowPage &&
    !isSelecting &&
    !isSharing &&
    hasMessages &&
    facts.contentWidth >=
      (facts.isEmbedded ? CHAT_OUTLINE_MIN_EMBEDDED_WIDTH : CHAT_OUTLINE_MIN_CONTENT_WIDTH);
  const caseBar = facts.canReuseCase ? 'reuse' : isSharing ? 'toChat' : null;

  const left = !showOutline ? 0 : facts.isEmbedded ? CHAT_OUTLINE_EMBEDDED_INSET : besideOutline(facts);
  return {
    ownChat,
    isSelecting,
    isAgentEmptyChat,
    isLanding,
    isPanelDisabled,
    isTourDisabled: facts.isEmbedded || isSharing,
    showHeader,
    showGuestBanner: !facts.isAuthed && !isSharing && !facts.hideHeader,
    showKbBanner: facts.allowKbBanner && facts.isAuthed,
    showComposer: !isSelecting && !isSharing && ownChat && !facts.isGone,
    showOutline,
    // A phone has nothing else that would end a mode in an unsaved chat.
    showSelectionToolbar: isSelecting && (facts.isPhone || isSavedChat),
    caseBar,
    offersMemberGift: facts.isAuthed && !isAside && !isSharing && !facts.isEmbedded,
    promotions: {
      showMembership: hasPromotions && isKnown,
      showInvite:
        hasPromotions && isKnown && !facts.isOrgMember && facts.isPlainWebPage && !facts.isNarrowPage,
      showSurvey: hasPromotions && isKnown && !facts.isOrgMember && facts.hasOpenSurvey,
      showQr: hasPromotions,
    },
    /** Free room around the messages, in px. */
    room: {
      above: caseBar
        ? CASE_PREVIEW_BODY_BOTTOM_INSET
        : facts.isPhone
          ? ownChat
            ? 0
            : MOBILE_CHAT_HEADER_MIN_HEIGHT + GAP_BELOW_HEADER
          : showHeader
            ? CHAT_DESKTOP_HEADER_HEIGHT + GAP_BELOW_HEADER
            : 0,
      below: caseBar ? CASE_PREVIEW_BODY_BOTTOM_INSET : roomForComposer(facts),
      left,
      /** The text ends so much earlier than its column. */
      right: hasPromotions && !facts.isPhone ? besideOffers(facts.contentWidth - left) : 0,
    },
  } as const;
}

/** Where the column leaves no margin for the outline and a gap beside it, the text steps aside. */
const besideOutline = ({ contentWidth }: WindowFacts): number =>
  contentWidth < CHAT_WINDOW_MAX_WIDTH + 2 * (OUTLINE_WIDTH + SIDE_GAP) ? OUTLINE_WIDTH : 0;

/** So it does where what is on offer would stand on the ends of its lines. */
const besideOffers = (width: number): number =>
  Math.max(0, OFFERS_WIDTH - Math.max(SIDE_GAP, (width - CHAT_WINDOW_MAX_WIDTH) / 2));

/** Questions, files and long texts make the composer taller than the room it usually has. */
function roomForComposer({ hasOpenQuestion, composerHeight, noticesHeight }: WindowFacts): number {
  const unmeasured = hasOpenQuestion ? INVERTED_CHAT_LIST_INTERRUPT_CLEARANCE_FALLBACK : 0;
  const needed = composerHeight ? composerHeight + INVERTED_CHAT_LIST_COMPOSER_CLEARANCE_GAP : unmeasured;
  // An answer ends above the notices too.
  const underNotices = noticesHeight && composerHeight + noticesHeight + AROUND_NOTICES;
  return Math.max(ROOM_FOR_COMPOSER, needed, underNotices);
}
