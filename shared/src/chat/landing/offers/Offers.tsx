import type { ChatOffersProps } from '@/chat/window/slots';
import { useScreenFlag } from '@/design/theme';
import { MemberGift } from '../gift/MemberGift';
import { ChatPromoActions } from './ChatPromoActions';

/** What floats over a chat. On phones the promotions stand in the empty chat instead. */
export function Offers({ contentWidth, promotions, offersMemberGift, bottom }: ChatOffersProps) {
  const isPhone = useScreenFlag((screen) => screen.isMobile || screen.isMobileWeb);
  return (
    <>
      {isPhone ? null : (
        <ChatPromoActions contentAreaWidth={contentWidth} promotions={promotions} bottomBase={bottom} />
      )}
      <MemberGift enabled={offersMemberGift} />
    </>
  );
}
