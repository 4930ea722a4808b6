import { useAuthContext } from '@/core/auth';
import { useCreditContext } from '@/credit/store';
import { isElectron } from '@/platform/platform';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import type { ChatConversation } from '@/navigation/types';
import { useSharingContext } from '@/team/sharing/store';
import type { ChatWindowProps } from '../window-props';
import type { WindowFacts } from './flags';

/**
 * Collects from props and stores what determines the visible parts of the window. The window adds its
 * measurements and passes all to `deriveWindowFlags`.
 */
export function useWindowFacts(props: ChatWindowProps) {
  const { mode = 'normal', selectedConvo, isPhone, embeddedInSidebar: isEmbedded = false } = props;
  const selected = useNavigationContext((state) => state.selectedConversation);
  const selectedId = useNavigationContext((state) => state.selectedConversationId);
  const chat = selectedConvo ?? selected;
  const user = useNavigationContext((state) => state.userInfo);
  const noticesHeight = useNavigationUIContext((state) => state.noticesHeight);
  const sessionUser = useAuthContext((state) => state.authData?.userId);
  return {
    chat,
    mode,
    isPhone,
    isPlainWebPage: !isElectron(),
    isAuthed: useAuthContext((state) => state.isAuthenticated),
    hideHeader: isEmbedded || props.hideHeader === true,
    isCasePreview: props.casePreviewDesktopHeader ?? false,
    isEmbedded,
    allowKbBanner: props.showKbSetupBanner ?? false,
    canReuseCase: props.onCasePreviewReuse !== undefined,
    chatId: selectedConvo?.id ?? selectedId,
    chatOwner: chat?.user_id ?? null,
    agentId: Number(chat?.agent_id) > 0 ? Number(chat?.agent_id) : null,
    userId: user?.user_id ?? sessionUser ?? null,
    isOrgMember: isInActiveOrganization(user),
    hasOpenSurvey: useCreditContext((state) => state.questionnaireRecords?.length === 0),
    isSelectingForFavorite: useNavigationContext((state) => state.chatFavoriteMode),
    isFavoriteView: useNavigationContext((state) => state.isFavoriteMode),
    isSelectingForShare: useSharingContext((state) => state.chatSharingMode),
    noticesHeight: isEmbedded ? 0 : noticesHeight,
  } satisfies Partial<WindowFacts> & { chat: ChatConversation | null };
}
