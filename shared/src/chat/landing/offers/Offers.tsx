import type { ChatOffersProps } from '@/chat/window/slots';
import { useEffect } from 'react';
import { TOUR_STEPS } from '@/conversation/tour';
import { useKeepUncovered } from '@/design/overlay';
import { useIsPhone } from '@/design/theme';
import { MemberGiftClaimModal } from '../gift/MemberGiftClaimModal';
import { ChatPromoActions } from './ChatPromoActions';

/** Elements that float over a chat. On phones the promotions are in the start page instead. */
export function Offers(props: ChatOffersProps) {
  const { contentWidth, promotions, offersMemberGift, onGiftTurnReserved, bottom, composer } = props;
  const isPhone = useIsPhone();
  // In a low window the cards may cover the quick actions, but never the text box.
  useKeepUncovered(composer, { core: `[data-tour=${TOUR_STEPS.box}]`, within: '[data-composer-slot]' });
  // Runs after the gift's own effects.
  useEffect(onGiftTurnReserved, [onGiftTurnReserved]);
  return (
    <>
      {isPhone ? null : (
        <ChatPromoActions contentAreaWidth={contentWidth} promotions={promotions} bottomBase={bottom} />
      )}
      <MemberGiftClaimModal enabled={offersMemberGift} />
    </>
  );
}
