import type { ChatOffersProps } from '@/chat/window/slots';
import { useEffect } from 'react';
import { TOUR_STEPS } from '@/conversation/tour';
import { useKeepUncovered } from '@/design/overlay';
import { useIsPhone } from '@/design/theme';
import { MemberGiftClaimModal } from '../gift/MemberGiftClaimModal';
import { ChatPromoActions } from './ChatPromoActions';

/** What floats over a chat. On phones the promotions stand in the empty chat instead. */
export function Offers(props: ChatOffersProps) {
  const { contentWidth, promotions, offersMemberGift, onGiftPlaceTaken, bottom, composer } = props;
  const isPhone = useIsPhone();
  // In a low window its quick actions may be covered, the box itself never.
  useKeepUncovered(composer, { core: `[data-tour=${TOUR_STEPS.box}]`, within: '[data-composer-slot]' });
  // After the gift's own effects.
  useEffect(onGiftPlaceTaken, [onGiftPlaceTaken]);
  return (
    <>
      {isPhone ? null : (
        <ChatPromoActions contentAreaWidth={contentWidth} promotions={promotions} bottomBase={bottom} />
      )}
      <MemberGiftClaimModal enabled={offersMemberGift} />
    </>
  );
}
