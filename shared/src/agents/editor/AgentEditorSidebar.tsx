import { X } from 'lucide-react';
import { IconButton } from '@/design/controls/button';
import { LoadingComponent } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { useAgentContext } from '../store';
import { CreateAgentView } from './CreateAgentView';
import styles from './editor.module.css';
import { useLeaveEditor } from './use-leave-editor';

interface Props {
  onClose: () => void;
  isLoading: boolean;
  /** Shown in a bottom sheet. */
  isSheet: boolean;
}

/** The agent's form beside a chat, or in a sheet on phones. Closing it asks about unsaved edits. */
export function AgentEditorSidebar({ onClose, isLoading, isSheet }: Props) {
  const title = useAgentContext(({ editor }) => {
    // While an agent loads, the store may still contain the form of another one.
    if (isLoading || !editor) return '编辑获客任务';
    if (editor.isReadOnly) return '查看获客任务';
    return editor.recordId === null ? '创建获客任务' : '编辑获客任务';
  });
  const { askToLeave, confirmation } = useLeaveEditor(onClose);
  const leave = isLoading ? onClose : askToLeave;
  const form = (
    <section className={styles.sidebar} data-sheet={isSheet || undefined} aria-label={title}>
      <header>
        <h2 className={styles.title}>{title}</h2>
        <IconButton Icon={X} label="关闭" onClick={leave} />
      </header>
      {isLoading ? <LoadingComponent isModal={false} /> : <CreateAgentView variant="embedded" />}
      {confirmation}
    </section>
  );
  if (!isSheet) return form;
  return (
    <GeneralModal
      visible
      fromBottom
      accessibilityLabel={title}
      showButton={false}
      contentPadding={0}
      onClose={leave}
      formContent={form}
    />
  );
}
