import { FilePenLine, QrCode, Send, UsersRound, type LucideIcon } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import type { WindowFlags } from '@/chat/window/model/flags';
import { SUPPORT_WECHAT_QR_URI } from '@/core/web-address';
import { useCreditContext } from '@/credit/store';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { UsersRotate } from '@/design/icons';
import { useNavigationContext } from '@/navigation/navigation-context';
import { navigation } from '@/routing/navigation';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { questionnaireAddress } from './questionnaire';

export interface PromoCardConfig {
  id: 'features' | 'invite' | 'survey' | 'qr';
  backgroundColor: string;
  accentColor: string;
  borderColor?: string;
  /** Label and title of a new feature. */
  badge?: { label: string; title: string };
  line1: string;
  line2?: string;
  /** Highlighted part of the second line. */
  line2Highlight?: string;
  /** Number of points to earn. */
  highlightText?: string;
  /** Image address of a QR code in the card. */
  qrAddress?: string;
  /** Background icon, also used in the round button. */
  Icon: LucideIcon;
  /** Replaces `Icon` in the background. */
  corner?: ReactNode;
  onPress?: () => void;
  /** Expands to the large announcement, except on phones. */
  expandToLargeCard?: boolean;
}

export const openKnowledgeBase = (): void => navigation.navigate(NAVIGATION_ROUTES.KNOWLEDGE_BASE);

/** Returns the promotions for the current user, in order. */
export function usePromoCards(promotions: WindowFlags['promotions'], isMobileSurface: boolean) {
  const user = useNavigationContext((state) => state.userInfo);
  const credit = useCreditContext((state) => state.credit);
  const openInvitation = useNavigationUIContext((state) => state.setInvitationModalOpen);
  const openExternalUrl = useOpenExternalUrl();
  const [qrPreviewVisible, setQrPreviewVisible] = useState(false);

  const openQuestionnaire = () => {
    if (user) openExternalUrl(questionnaireAddress(user.user_id, user.created_at, credit));
  };
  const cards: PromoCardConfig[] = [];
  if (promotions.showMembership)
    cards.push({
      id: 'features',
      backgroundColor: '#fff',
      accentColor: '#FFCB3E',
      borderColor: 'rgba(255, 203, 62, 0.2)',
      badge: { label: '新功能', title: '企业档案' },
      line1: '让澜策更懂你的企业',
      line2Highlight: '现已上线 免费体验',
      Icon: Send,
      onPress: openKnowledgeBase,
      expandToLargeCard: true,
    });
  if (promotions.showInvite)
    cards.push({
      id: 'invite',
      backgroundColor: '#f9f0f6',
      accentColor: '#FC83BC',
      line1: '叫上外贸搭子',
      line2: '一起赚小鱼干',
      Icon: UsersRound,
      corner: <UsersRotate />,
      onPress: () => openInvitation(true),
    });
  if (promotions.showSurvey)
    cards.push({
      id: 'survey',
      backgroundColor: '#ebeffb',
      accentColor: '#7590FD',
      line1: '填写调查问卷',
      highlightText: '100',
      Icon: FilePenLine,
      onPress: openQuestionnaire,
    });
  if (promotions.showQr && SUPPORT_WECHAT_QR_URI)
    cards.push({
      id: 'qr',
      backgroundColor: isMobileSurface ? 'var(--c-brand-10)' : '#e3f2f1',
      accentColor: 'var(--c-brand-1)',
      line1: '加入外贸交流小组',
      line2: '交流一手外贸资讯',
      Icon: QrCode,
      ...(isMobileSurface
        ? { onPress: () => setQrPreviewVisible(true) }
        : { qrAddress: SUPPORT_WECHAT_QR_URI }),
    });
  return { cards, qrPreviewVisible, closeQrPreview: () => setQrPreviewVisible(false) };
}
