import { useEffect, useRef } from 'react';
import { hasEdits } from '@/core/forms/record-form';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { navigationContext } from '@/navigation/navigation-context';
import { isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import { resolveOutreachFieldSectionKey, type OutreachSectionKey } from '../../model/form-fields';
import { OutreachKbOptimizeOverlay, OutreachKbPreviewModal } from '../../shared-parts';
import { useOutreachContext, useOutreachStore } from '../../store';
import { OutreachTaskConfigForm } from '../OutreachTaskConfigForm';
import styles from './frame.module.css';
import { useKbFill } from './use-kb-fill';

const GAP_ABOVE = 12;

interface FormFrameProps {
  onLeave: () => void;
  onSaved?: ((id: number) => void) | undefined;
  onGoAcquire?: (() => void) | undefined;
  /** Each new number highlights the mailbox. */
  emailHighlightNonce: number;
}

/** A chat of this assistant shows the assistant's name. A new, still empty one also has it as title. */
const withAgentName = (chat: ChatConversation, agentId: number, name: string): ChatConversation =>
  chat.agent_id === agentId ? { ...chat, agent_name: name, ...(isNewChat(chat.id) && { name }) } : chat;

/** The open form with its save button. If validation fails, scrolls to the first invalid field. */
export function FormFrame({ onLeave, onSaved, onGoAcquire, emailHighlightNonce }: FormFrameProps) {
  const form = useOutreachContext(({ editor }) => editor?.values.form);
  const isReadOnly = useOutreachContext(({ editor }) => editor?.isReadOnly);
  const isDirty = useOutreachContext(({ editor }) => hasEdits(editor));
  const isSaving = useOutreachContext(({ editor }) => Boolean(editor?.saving));
  const saveForm = useOutreachContext((state) => state.saveForm);
  const { box, onSectionLayout } = useInvalidFieldScroll();
  const kbFill = useKbFill();
  const store = useOutreachStore();
  const navigationStore = navigationContext.useStoreApi();

  const save = async (): Promise<void> => {
    // The notice about a failure offers to call `save` again.
    const id = await saveForm(save);
    if (id === null) return;
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
    const name = store.getState().agents.find((agent) => agent.id === id)?.name;
    if (name)
      navigationStore
        .getState()
        .setConversations((chats) => chats.map((chat) => withAgentName(chat, id, name)));
    onSaved?.(id);
  };
  return (
    <>
      <div ref={box} className={styles.body}>
        <OutreachTaskConfigForm
          onSectionLayout={onSectionLayout}
          onGoAcquire={onGoAcquire}
          onOptimize={() => void kbFill.start()}
          optimizeLoading={kbFill.isRunning}
          kbFeedbackSignal={kbFill.feedbackSignal}
          emailHighlightNonce={emailHighlightNonce}
        />
      </div>
      {isReadOnly ? null : (
        <footer className={styles.foot}>
          <p data-dirty={isDirty || undefined}>{isDirty ? '当前有未保存的修改' : '配置已与服务端同步'}</p>
          <div className={styles.buttons}>
            <Button disabled={isSaving} onClick={onLeave}>
              {isDirty ? '放弃修改' : '关闭'}
            </Button>
            <Button
              tone="primary"
              className={styles.save}
              disabled={isSaving}
              aria-busy={isSaving}
              aria-label="保存配置"
              onClick={() => void save()}
            >
              {isSaving ? <Spinner size={16} color="#fff" /> : '保存配置'}
            </Button>
          </div>
        </footer>
      )}
      {kbFill.isRunning ? <OutreachKbOptimizeOverlay onCancel={kbFill.cancel} /> : null}
      {kbFill.draft && form ? (
        <OutreachKbPreviewModal
          draft={kbFill.draft}
          form={form}
          onApply={kbFill.apply}
          onClose={kbFill.close}
          onRetry={kbFill.retry}
        />
      ) : null}
    </>
  );
}

/** Scrolls to the field that fails validation; if that is in the collapsed "更多配置", once the user expands it. */
function useInvalidFieldScroll() {
  const box = useRef<HTMLDivElement>(null);
  const pendingSection = useRef<OutreachSectionKey | null>(null);
  const register = useOutreachContext((state) => state.registerInvalidFieldHandler);
  /** Scrolls only the form; `scrollIntoView` would also scroll the page around it. */
  const scrollToElement = (element: HTMLElement | null | undefined) => {
    const { current: form } = box;
    if (!form || !element) return;
    const top = form.scrollTop + element.getBoundingClientRect().top - form.getBoundingClientRect().top;
    form.scrollTop = top - GAP_ABOVE;
  };
  const find = (selector: string) => box.current?.querySelector<HTMLElement>(selector);
  useEffect(() => {
    register((path) => {
      const field = find(`[data-field="${path}"]`);
      const key = resolveOutreachFieldSectionKey(path);
      const section = find(`[data-section="${key}"]`);
      pendingSection.current = field || section ? null : key;
      scrollToElement(field ?? section ?? find('[data-more-config]'));
      field?.querySelector<HTMLElement>('input,textarea,[role=combobox]')?.focus({ preventScroll: true });
    });
    return () => register(null);
  }, [register]);
  const onSectionLayout = (section: OutreachSectionKey) => {
    if (pendingSection.current !== section) return;
    pendingSection.current = null;
    scrollToElement(find(`[data-section="${section}"]`));
  };
  return { box, onSectionLayout };
}
