import { useEffect, useState, type CSSProperties } from 'react';
import type { WindowFlags } from '@/chat/window/model/flags';
import { useAuthContext } from '@/core/auth';
import { CHAT_WINDOW_MAX_WIDTH, COMPACT_BALL_SIZE, OFFERS_MARGIN } from '@/design/values/chat-layout';
import { useNavigationContext } from '@/navigation/navigation-context';
import { MEMBER_GIFT_CARD_WIDTH } from '../gift/AnnounceCard';
import { ExpandingCard } from './ExpandingCard';
import { KnowledgeBaseAnnounceCard } from './KnowledgeBaseAnnounceCard';
import { CompactPromoIcon, PromoCardContent, WidePromoCard } from './PromoCard';
import { useAutoAnnouncement } from './use-auto-announcement';
import { openKnowledgeBase, usePromoCards, type PromoCardConfig } from './use-promo-cards';
import styles from './offers.module.css';

const PROMO_CARD_WIDTH = 160;
const PROMO_CARD_RADIUS = 16;
const LARGE_CARD_RADIUS = 24;
/** Below this width the cards would cover the messages. */
const COMPACT_WIDTH_THRESHOLD = CHAT_WINDOW_MAX_WIDTH + 2 * PROMO_CARD_WIDTH;
const LARGE_CARD_GUTTER = 32;
const LARGE_CARD_MIN_WIDTH = 240;

/** Width of the expanded announcement. `contentWidth` is 0 before the first measurement. */
export const largeCardWidth = (contentWidth: number): number =>
  contentWidth > 0
    ? Math.max(LARGE_CARD_MIN_WIDTH, Math.min(MEMBER_GIFT_CARD_WIDTH, contentWidth - LARGE_CARD_GUTTER))
    : MEMBER_GIFT_CARD_WIDTH;

interface ChatPromoActionsProps {
  contentAreaWidth: number;
  promotions: WindowFlags['promotions'];
  /** Distance from the bottom of the chat, in px. */
  bottomBase: number;
}

/** Promotions in the lower right corner of a chat: cards, or round buttons if there is no space for cards. */
export function ChatPromoActions({ contentAreaWidth, promotions, bottomBase }: ChatPromoActionsProps) {
  const { cards } = usePromoCards(promotions, false);
  const isCompact = contentAreaWidth > 0 && contentAreaWidth < COMPACT_WIDTH_THRESHOLD;
  const widthBesideMessages = (contentAreaWidth - CHAT_WINDOW_MAX_WIDTH) / 2;
  // Smaller if the cards would cover the messages otherwise.
  const margin =
    isCompact || !contentAreaWidth
      ? OFFERS_MARGIN
      : Math.min(OFFERS_MARGIN, widthBesideMessages - PROMO_CARD_WIDTH);
  const isBeside = widthBesideMessages - margin >= (isCompact ? COMPACT_BALL_SIZE : PROMO_CARD_WIDTH);
  return cards.length > 0 ? (
    <div
      className={styles.column}
      style={{ '--base': `${bottomBase}px`, right: margin } as CSSProperties}
      data-whole={!isCompact || undefined}
      data-beside={isBeside || undefined}
    >
      {cards.map((config) =>
        config.expandToLargeCard ? (
          <LargePromoCardEntry
            key={config.id}
            config={config}
            isCompact={isCompact}
            width={largeCardWidth(contentAreaWidth)}
          />
        ) : isCompact ? (
          <CompactPromoCardMorph key={config.id} config={config} />
        ) : (
          <WidePromoCard key={config.id} config={config} />
        ),
      )}
    </div>
  ) : null;
}

/** The collapsed form ("face") of an `ExpandingCard`, as a round button. */
const getRoundButtonProps = (config: PromoCardConfig) => ({
  face: (
    <span className={styles.ball}>
      <CompactPromoIcon config={config} />
    </span>
  ),
  faceWidth: COMPACT_BALL_SIZE,
  faceRadius: COMPACT_BALL_SIZE / 2,
  faceColor: config.backgroundColor,
});

function CompactPromoCardMorph({ config }: { config: PromoCardConfig }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <ExpandingCard
      {...getRoundButtonProps(config)}
      label={config.line1}
      onPress={config.onPress ?? (() => setOpen(true))}
      isOpen={isOpen}
      onOpenChange={setOpen}
      width={PROMO_CARD_WIDTH}
      radius={PROMO_CARD_RADIUS}
    >
      <WidePromoCard config={config} />
    </ExpandingCard>
  );
}

interface LargePromoCardEntryProps {
  config: PromoCardConfig;
  isCompact: boolean;
  width: number;
}
function LargePromoCardEntry({ config, isCompact, width }: LargePromoCardEntryProps) {
  const [open, setOpen] = useState<'by itself' | 'by the user' | false>(false);
  const userId = useAuthContext((state) => state.authData?.userId ?? null);
  const isWriting = useNavigationContext((state) => state.chatInput !== '');
  useAutoAnnouncement(userId, isWriting, () => setOpen('by itself'));
  useEffect(() => {
    if (isWriting) setOpen(false);
  }, [isWriting]);
  const close = () => setOpen(false);
  const card = {
    face: <PromoCardContent config={config} />,
    faceWidth: PROMO_CARD_WIDTH,
    faceRadius: PROMO_CARD_RADIUS,
  };
  return (
    <ExpandingCard
      {...(isCompact ? getRoundButtonProps(config) : card)}
      label={`${config.badge?.title ?? ''}：${config.line1}`}
      onPress={() => setOpen('by the user')}
      isOpen={open !== false}
      onOpenChange={(opens) => {
        if (!opens) close();
        else if (!open) setOpen('by the user');
      }}
      clearsTextBox={open === 'by itself'}
      width={width}
      radius={LARGE_CARD_RADIUS}
    >
      <KnowledgeBaseAnnounceCard
        onClose={close}
        onPrimary={() => {
          close();
          openKnowledgeBase();
        }}
      />
    </ExpandingCard>
  );
}
