import { Image, Link } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { useOverlay } from '@/design/overlay';
import { useToast } from '@/design/theme';
import { laterPart } from '@/platform/later-part';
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

/** Actions for the selected messages; in a favourites group a button back to its chat. */
export function MessageSelectionToolbar(props: MessageSelectionToolbarProps) {
  const navigation = navigationContext.useStoreApi();
  const isFavoriteView = useNavigationContext((state) => state.isFavoriteMode);
  if (!isFavoriteView) return <PickingBar {...props} />;
  const goBack = () => {
    const { setIsFavoriteMode, selectedConversation, onConversationSelect } = navigation.getState();
    setIsFavoriteMode(false);
    if (selectedConversation) onConversationSelect(selectedConversation);
  };
  return (
    <button type="button" className={styles.back} onClick={goBack}>
      返回原对话
    </button>
  );
}

function PickingBar(props: MessageSelectionToolbarProps) {
  const { chatId, feed, isPhone, isEmbedded, onSharingLinkReady } = props;
  const navigation = navigationContext.useStoreApi();
  const { setSelectedMessages, setChatFavoriteMode, createMessageFavorite } = navigation.getState();
  const picked = useNavigationContext((state) => state.selectedMessages);
  const isForFavorite = useNavigationContext((state) => state.chatFavoriteMode);
  const chatName = useNavigationContext((state) => state.selectedConversation?.name);
  const { setChatSharingMode, createSharing } = useSharingContext();
  const [imageMessages, setImageMessages] = useState<readonly ChatMessage[] | null>(null);
  const isLoading = useNavigationUIContext((state) => state.globalLoading);
  const setGlobalLoading = useNavigationUIContext((state) => state.setGlobalLoading);
  const toast = useToast();
  const messages = useFeed(feed, (all) => all);
  // Messages without a service id cannot be saved or shared.
  const all = getSelectableIds(messages);
  const hasAll = all.length > 0 && picked.length === all.length;
  const isNothingPicked = picked.length === 0;

  async function share(): Promise<void> {
    const sharing = await createSharing(nameShare(picked, messages, chatName), picked, chatId);
    const link = sharing && buildShareLink(sharing.group.meta.hash);
    if (link) onSharingLinkReady(link);
    else toast.error('创建分享链接失败');
    setChatSharingMode(false);
  }
  async function confirm(): Promise<void> {
    setGlobalLoading(true);
    try {
      if (!isForFavorite) await share();
      else if (await createMessageFavorite(chatId, picked, chatName ?? '')) setChatFavoriteMode(false);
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
    const ids = new Set(picked.map(Number));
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
            checked={hasAll}
            className={styles.all}
            onChange={() => setSelectedMessages(hasAll ? [] : all)}
          />
          <span className={styles.count}>
            {picked.length} / {all.length}
          </span>
        </>
      )}
      {isPhone && !isEmbedded ? null : <Button onClick={cancel}>取消</Button>}
      {isForFavorite ? null : (
        <Button Icon={Image} disabled={isNothingPicked || imageMessages !== null} onClick={createImage}>
          分享图片
        </Button>
      )}
      <Button
        tone="primary"
        {...(isForFavorite ? {} : { Icon: Link })}
        disabled={isNothingPicked || isLoading}
        onClick={() => void confirm()}
      >
        {isForFavorite ? '收藏所选对话' : '创建分享链接'}
      </Button>
      {imageMessages ? <ShareImage messages={imageMessages} onEnd={closeImage} /> : null}
    </div>
  );
}
