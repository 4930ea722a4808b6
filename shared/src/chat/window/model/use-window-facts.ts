import { useAuthContext } from '@/core/auth';
import { useCreditContext } from '@/credit/store';
import { useScreenFlag } from '@/design/theme';
import { isElectron } from '@/platform/platform';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { useSharingContext } from '@/team/sharing/store';
import type { ChatWindowProps } from '../window-props';
import type { WindowFacts } from './flags';

/**
 * Collects from props and stores what determines the visible parts of the window. The window adds its
 * measurements and passes all to `deriveWindowFlags`.
 */
export function useWindowFacts(props: ChatWindowProps) {
  const { mode = 'normal', isMobile, isAuthed } = props;
  const selected = useNavigationContext((state) => state.selectedConversation);
  const selectedId = useNavigationContext((state) => state.selectedConversationId);
  // A shared chat is never the selected one, because it is not in the user's list.
  const isShared = mode === 'sharing';
  const chat = isShared ? props.selectedConvo : selected;
  const chatId = isShared ? (chat?.id ?? 0) : selectedId;
  const user = useNavigationContext((state) => state.userInfo);
  const noticesHeight = useNavigationUIContext((state) => state.noticesHeight);
  const sessionUser = useAuthContext((state) => state.authData?.userId);
  return {
    mode,
    isPhone: isMobile,
    isNarrowPage: useScreenFlag((screen) => screen.isMobileWeb),
    isPlainWebPage: !isElectron(),
    isAuthed,
    hideHeader: props.hideHeader ?? false,
    isCasePreview: props.casePreviewDesktopHeader ?? false,
    isEmbedded: props.embeddedInSidebar ?? false,
    allowKbBanner: props.showKbSetupBanner ?? false,
    canReuseCase: props.onCasePreviewReuse !== undefined,
    chatId,
    chatOwner: chat?.user_id ?? null,
    agentId: Number(chat?.agent_id) > 0 ? Number(chat?.agent_id) : null,
    userId: user?.user_id ?? sessionUser ?? null,
    isOrgMember: isInActiveOrganization(user),
    hasOpenSurvey: useCreditContext((state) => state.questionnaireRecords?.length === 0),
    isSelectingForFavorite: useNavigationContext((state) => state.chatFavoriteMode),
    isFavoriteView: useNavigationContext((state) => state.isFavoriteMode),
    isSelectingForShare: useSharingContext((state) => state.chatSharingMode),
    noticesHeight: props.embeddedInSidebar ? 0 : noticesHeight,
  } satisfies Partial<WindowFacts>;
}
