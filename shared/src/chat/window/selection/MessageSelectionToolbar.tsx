import { Image, Link } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { useOverlay } from '@/design/overlay';
import { useToast } from '@/design/theme';
import { laterPart } from '@/platform/later-part';
import { useIsMounted } from '@/platform/use-is-mounted';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { buildShareLink } from '@/team/sharing/share-link';
import { useEndSelection, useSharingContext } from '@/team/sharing/store';
import type { ChatMessage } from '@/conversation/types';
import { getSelectableIds } from '../model/selectable-ids';
import { useFeed, type MessageFeed } from '../model/message-feed';
import { nameShare } from '../model/name-share';
import styles from './selection.module.css';

const ShareImage = laterPart(async () => (await import('./ShareImage')).ShareImage);

interface MessageSelectionToolbarProps {
  chatId: number;
  feed: MessageFeed;
  isPhone: boolean;
  /** An embedded chat on a phone has no header, and needs its own button to cancel. */
  isEmbedded: boolean;
  onSharingLinkReady(link: string): void;
}

/**
 * Bar to share or favourite the selected messages (`chatFavoriteMode`). While a saved favourite is open
 * (`isFavoriteMode`), it has only a button back to the chat.
 */
export function MessageSelectionToolbar(props: MessageSelectionToolbarProps) {
  const navigationStore = navigationContext.useStoreApi();
  const isFavoriteOpen = useNavigationContext((state) => state.isFavoriteMode);
  if (!isFavoriteOpen) return <SelectionBar {...props} />;
  const goBack = () => {
    const { setIsFavoriteMode, selectedConversation, onConversationSelect } = navigationStore.getState();
    setIsFavoriteMode(false);
    if (selectedConversation) onConversationSelect(selectedConversation);
  };
  return (
    <button type="button" className={styles.back} onClick={goBack}>
      返回原对话
    </button>
  );
}

function SelectionBar(props: MessageSelectionToolbarProps) {
  const { chatId, feed, isPhone, isEmbedded, onSharingLinkReady } = props;
  const navigationStore = navigationContext.useStoreApi();
  const { setSelectedMessages, setChatFavoriteMode, createMessageFavorite } = navigationStore.getState();
  const selectedIds = useNavigationContext((state) => state.selectedMessages);
  const isForFavorite = useNavigationContext((state) => state.chatFavoriteMode);
  const chatName = useNavigationContext((state) => state.selectedConversation?.name);
  const { setChatSharingMode, createSharing } = useSharingContext();
  const [imageMessages, setImageMessages] = useState<readonly ChatMessage[] | null>(null);
  const isLoading = useNavigationUIContext((state) => state.globalLoading);
  const setGlobalLoading = useNavigationUIContext((state) => state.setGlobalLoading);
  const toast = useToast();
  const isMounted = useIsMounted();
  const messages = useFeed(feed, (all) => all);
  // Messages without a service id cannot be saved or shared.
  const selectableIds = getSelectableIds(messages);
  const areAllSelected = selectableIds.length > 0 && selectedIds.length === selectableIds.length;
  const isNothingSelected = selectedIds.length === 0;

  async function share(): Promise<void> {
    const sharing = await createSharing(nameShare(selectedIds, messages, chatName), selectedIds, chatId);
    // The user has ended the selection or opened another chat.
    if (!isMounted()) return;
    const link = sharing && buildShareLink(sharing.group.meta.hash);
    if (link) onSharingLinkReady(link);
    else toast.error('创建分享链接失败');
    setChatSharingMode(false);
  }
  async function confirm(): Promise<void> {
    setGlobalLoading(true);
    try {
      if (!isForFavorite) await share();
      else if (await createMessageFavorite(chatId, selectedIds, chatName ?? '')) setChatFavoriteMode(false);
    } catch (error) {
      console.error('Error creating sharing:', error);
      if (!isForFavorite) toast.error('创建分享链接失败');
    } finally {
      setGlobalLoading(false);
    }
  }
  const cancel = useEndSelection();
  useOverlay({ open: true, kind: 'dialog', onEscape: cancel });
  const createImage = () => {
    const ids = new Set(selectedIds.map(Number));
    setImageMessages(messages.filter(({ id }) => ids.has(Number(id))));
  };

  const closeImage = (outcome: 'seen' | 'failed') => {
    setImageMessages(null);
    if (outcome === 'seen') setChatSharingMode(false);
  };
  return (
    <div className={styles.bar} role="toolbar" aria-label="选择消息" data-phone={isPhone || undefined}>
      {isPhone ? null : (
        <>
          <Checkbox
            label="全选"
            checked={areAllSelected}
            className={styles.all}
            onChange={() => setSelectedMessages(areAllSelected ? [] : selectableIds)}
          />
          <span className={styles.count}>
            {selectedIds.length} / {selectableIds.length}
          </span>
        </>
      )}
      {isPhone && !isEmbedded ? null : (
        <Button disabled={isLoading} onClick={cancel}>
          取消
        </Button>
      )}
      {isForFavorite ? null : (
        <Button Icon={Image} disabled={isNothingSelected || imageMessages !== null} onClick={createImage}>
          分享图片
        </Button>
      )}
      <Button
        tone="primary"
        {...(isForFavorite ? {} : { Icon: Link })}
        disabled={isNothingSelected || isLoading}
        onClick={() => void confirm()}
      >
        {isForFavorite ? '收藏所选对话' : '创建分享链接'}
      </Button>
      {imageMessages ? <ShareImage messages={imageMessages} onEnd={closeImage} /> : null}
    </div>
  );
}
