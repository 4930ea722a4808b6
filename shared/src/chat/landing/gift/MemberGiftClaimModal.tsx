import { useAuthContext } from '@/core/auth';
import { GeneralModal } from '@/design/controls/modal';
import { ROUTES } from '@/design/values/routes';
import { navigation } from '@/routing/navigation';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { MEMBER_GIFT_CARD_WIDTH, MemberGiftAnnounceCard } from './AnnounceCard';
import { useAutoOpen } from '@/design/overlay';
import { useMemberGiftClaimPrompt } from './use-member-gift-claim-prompt';

/** Opens automatically if the user has an unclaimed gift; closing the dialog claims it too. */
export function MemberGiftClaimModal({ enabled }: { enabled: boolean }) {
  const userId = useAuthContext((state) => (state.isAuthenticated ? (state.authData?.userId ?? null) : null));
  const { visible, eligible, onDismiss, onConfirm } = useMemberGiftClaimPrompt({
    enabled,
    userId,
    onNavigate: () => navigation.navigate(ROUTES.OUTREACH),
  });
  const isItsTurn = useAutoPopupSlot('member_gift', eligible);
  const isShown = useAutoOpen(isItsTurn && visible);
  return (
    <GeneralModal
      visible={isShown}
      onClose={onDismiss}
      accessibilityLabel="会员礼包"
      showButton={false}
      contentPadding={0}
      borderRadius={24}
      width={MEMBER_GIFT_CARD_WIDTH}
      maxWidth="92%"
      suppressInitialBackdropPressMs={300}
      formContent={<MemberGiftAnnounceCard onPrimary={onConfirm} onClose={onDismiss} />}
    />
  );
}
