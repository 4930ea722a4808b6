import { Lock, Sparkles, X } from 'lucide-react';
import { Button, IconButton } from '@/design/controls/button';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { AgentAvatar } from '@/design/icons-product/AgentAvatar';
import { resolveOutreachAvatarId } from '../model/assistant-avatar';
import { OutreachOverlayDrawerContainer } from '../drawer/OutreachOverlayDrawerContainer';
import { CONFIG_DRAWER } from '../drawer/widths';
import { useOutreachV2Features } from '../state/features';
import { useOutreachContext } from '../store';
import { DiscardDialog } from './frame/DiscardDialog';
import { FormFrame } from './frame/FormFrame';
import styles from './frame/frame.module.css';
import { useCloseConfirmation } from './frame/use-close-confirmation';
import { useLoadedAgent } from './frame/use-loaded-agent';
import type { OutreachConfigSidebarProps } from './props';

/** The drawer for viewing and editing an assistant's settings. */
export function OutreachConfigSidebar(props: OutreachConfigSidebarProps) {
  const { open, agentId, containerWidth, overlay = false, overlayInset = 0, onClose } = props;
  const closeConfirmation = useCloseConfirmation(agentId, onClose);
  // Starts loading the features now, so that the form's layout is known when it renders.
  useOutreachV2Features();
  return (
    <>
      <OutreachOverlayDrawerContainer
        open={open}
        onClose={closeConfirmation.requestClose}
        label="触达任务配置"
        widths={CONFIG_DRAWER}
        containerWidth={containerWidth}
        overlay={overlay}
        inset={overlayInset}
      >
        <DrawerContent key={agentId} {...props} onLeave={closeConfirmation.requestClose} />
      </OutreachOverlayDrawerContainer>
      <DiscardDialog {...closeConfirmation.dialog} />
    </>
  );
}

type ContentProps = OutreachConfigSidebarProps & { onLeave: () => void };

function DrawerContent(props: ContentProps) {
  const { agentId, focusField, focusNonce = 0, onLeave, onSaved, onGoAcquire } = props;
  const { isLoaded, retry } = useLoadedAgent(agentId);
  return (
    <>
      <Header {...props} isLoaded={isLoaded} />
      {isLoaded ? (
        <FormFrame
          onLeave={onLeave}
          onSaved={onSaved}
          onGoAcquire={onGoAcquire}
          emailHighlightNonce={focusField === 'email_account' ? focusNonce : 0}
        />
      ) : retry ? (
        <LoadFailure fills text="任务配置加载失败" onRetry={retry} />
      ) : (
        <LoadingComponent isModal={false} displayText="加载任务配置..." />
      )}
    </>
  );
}

/** Shows name and avatar from the form; until it is loaded, from the list of assistants. */
function Header({ agentId, isLoaded, onLeave, onOpenAssistant }: ContentProps & { isLoaded: boolean }) {
  const editor = useOutreachContext((state) => (isLoaded ? state.editor : null));
  const listed = useOutreachContext(({ agents }) => agents.find(({ id }) => id === agentId));
  const form = editor?.values.form;
  const name = form?.name.trim() || listed?.name.trim() || '触达任务配置';
  const avatar = form?.avatar_url ?? (listed ? resolveOutreachAvatarId(listed) : null);
  return (
    <header className={styles.head}>
      {avatar ? <AgentAvatar avatarUrl={avatar} size={32} borderRadius={8} /> : null}
      <div className={styles.title}>
        <h1>
          <span className={styles.line}>{name}</span>
          {editor?.isReadOnly ? (
            <em>
              <Lock size={12} aria-hidden />
              只读
            </em>
          ) : null}
        </h1>
        <p className={styles.line}>触达任务配置 · 默认精简显示，可展开完整高级设置</p>
      </div>
      {editor && !editor.isReadOnly && agentId && onOpenAssistant ? (
        <Button size="small" Icon={Sparkles} onClick={() => onOpenAssistant(agentId)}>
          问小助手
        </Button>
      ) : null}
      <IconButton Icon={X} label="关闭配置侧边栏" onClick={onLeave} />
    </header>
  );
}
