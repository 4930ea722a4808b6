import type { ChatOffersProps } from '@/chat/window/slots';
import { useEffect } from 'react';
import { useIsPhone } from '@/design/theme';
import { MemberGiftClaimModal } from '../gift/MemberGiftClaimModal';
import { useComposerPlace } from './use-composer-place';
import { ChatPromoActions } from './ChatPromoActions';

/** What floats over a chat. On phones the promotions stand in the empty chat instead. */
export function Offers(props: ChatOffersProps) {
  const { contentWidth, promotions, offersMemberGift, onGiftPlaceTaken, bottom, composer } = props;
  const isPhone = useIsPhone();
  useComposerPlace(composer);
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
