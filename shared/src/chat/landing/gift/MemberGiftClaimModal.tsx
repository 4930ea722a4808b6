import { useAuthContext } from '@/core/auth';
import { GeneralModal } from '@/design/controls/modal';
import { ROUTES } from '@/design/values/routes';
import { navigation } from '@/routing/navigation';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { MEMBER_GIFT_CARD_WIDTH, MemberGiftAnnounceCard } from './AnnounceCard';
import { useAutoOpen } from '@/design/overlay';
import { useMemberGiftClaimPrompt } from './use-member-gift-claim-prompt';

const GIFT_LINES = [
  '让数字员工替你排计划、自动跟进，只把有意向的客户交到你手上。',
  <>
    🎉 诚邀您参与功能内测：截止至<strong>10月23日 23:59</strong>，「智能触达」功能限时
    <strong>免费开放</strong>。
  </>,
];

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
      formContent={
        <MemberGiftAnnounceCard
          coverImageName="credit/member_gift_cover.png"
          title="告别手动跟进，让数字员工替你干活"
          descriptionLines={GIFT_LINES}
          primaryLabel="立刻开启数字员工"
          onPrimary={onConfirm}
          onClose={onDismiss}
        />
      }
    />
  );
}
