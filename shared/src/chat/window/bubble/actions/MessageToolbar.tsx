import {
  Bookmark,
  Copy,
  RotateCcw,
  Share2,
  TextSelect,
  ThumbsDown,
  ThumbsUp,
  Trash2,
  type LucideIcon,
} from 'lucide-react';
import { memo, useState } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { GeneralPressable } from '@/design/controls/pressable';
import { Tooltip } from '@/design/controls/tooltip';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatMessage } from '@/conversation/types';
import { isNativeMobile } from '@/platform/platform';
import { useOptionalComposerStores } from '../../../composer/use-composer-store';
import { useChatView } from '../../chat-view';
import { MarkdownSelectionModal } from '../phone-text/MarkdownSelectionModal';
import { useSelectionActions, useSelectionMode } from '../selection/use-selection';
import styles from './actions.module.css';
import { DeleteDialog } from './DeleteDialog';
import { DislikeForm } from './DislikeForm';
import { reEditQuestion } from './re-edit-question';
import { copyMessageText } from './copy-text';
import { giveFeedback } from './message-actions';
import { getMessageToolbarVisible, toolbarActions, type ToolbarAction } from './toolbar-rules';

const BUTTONS: Record<ToolbarAction, { name: string; icon: LucideIcon }> = {
  're-edit': { name: '重新编辑问题', icon: RotateCcw },
  copy: { name: '复制', icon: Copy },
  favourite: { name: '收藏', icon: Bookmark },
  like: { name: '有帮助', icon: ThumbsUp },
  dislike: { name: '没有帮助', icon: ThumbsDown },
  'select-text': { name: '选择文字', icon: TextSelect },
  share: { name: '分享', icon: Share2 },
  delete: { name: '删除', icon: Trash2 },
};
/** These keep the focus in the text box, so that the user can go on typing, also with an input method. */
const KEEP_FOCUS: readonly ToolbarAction[] = ['copy', 'like'];

/** The buttons of one message. */
export const MessageToolbar = memo(function MessageToolbar({
  message,
  isStreaming,
}: {
  message: ChatMessage;
  isStreaming: boolean;
}) {
  const view = useChatView();
  const chat = ChatContext.useStoreApi();
  const stores = useOptionalComposerStores();
  const isSelecting = useSelectionMode() !== null;
  const { startSelection } = useSelectionActions();
  const [dialog, setDialog] = useState<'dislike' | 'delete' | 'select-text' | null>(null);
  const { composerInterrupt, ownChat, mode } = view;
  const isNativePhone = isNativeMobile();
  const situation = { isStreaming, isSelecting, composerInterrupt, ownChat, mode, isNativePhone };
  if (!getMessageToolbarVisible(message, situation)) return null;

  const getScope = () => ({ message, view, chat: chat.getState() });
  const run: Record<ToolbarAction, () => unknown> = {
    're-edit': () => reEditQuestion(getScope(), stores),
    copy: () => copyMessageText(message),
    favourite: () => startSelection('favourite', message),
    like: () => giveFeedback(getScope(), { type: 'LIKE', tag: 'OTHER' }),
    dislike: () => setDialog('dislike'),
    'select-text': () => setDialog('select-text'),
    share: () => startSelection('share', message),
    delete: () => setDialog('delete'),
  };
  const givenFeedback = message.feedback_type?.toLowerCase();
  const close = () => setDialog(null);
  return (
    <ControlGroup className={styles.toolbar} label="消息操作">
      {toolbarActions(message, situation).map((action) => {
        const { name, icon: Icon } = BUTTONS[action];
        const isGiven = action === givenFeedback;
        return (
          <Tooltip key={action} content={name}>
            <GeneralPressable
              className={styles.button}
              accessibilityLabel={name}
              onPress={run[action]}
              webDomProps={{
                'data-action': action,
                onMouseDown: (event) => {
                  if (KEEP_FOCUS.includes(action)) event.preventDefault();
                },
                'aria-pressed': action === 'like' || action === 'dislike' ? isGiven : undefined,
              }}
            >
              <Icon size={20} strokeWidth={1.6} fill={isGiven ? 'currentColor' : 'none'} aria-hidden />
            </GeneralPressable>
          </Tooltip>
        );
      })}
      {dialog === 'dislike' ? <DislikeForm getScope={getScope} onClose={close} /> : null}
      <MarkdownSelectionModal visible={dialog === 'select-text'} content={message.message} onClose={close} />
      {dialog === 'delete' ? <DeleteDialog getScope={getScope} onClose={close} /> : null}
    </ControlGroup>
  );
});
