import { X } from 'lucide-react';
import { IconButton } from '@/design/controls/button';
import { LoadingComponent } from '@/design/controls/loading';
import { useAgentContext } from '../store';
import { CreateAgentView } from './CreateAgentView';
import styles from './editor.module.css';
import type { AgentEditorSidebarProps } from './props';
import { useLeaveEditor } from './use-leave-editor';

const TITLES = { create: '创建获客任务', edit: '编辑获客任务', view: '查看获客任务' };

/** The form beside a chat. Its cross asks like the button below. */
export function AgentEditorSidebar({ onClose, isLoading = false }: AgentEditorSidebarProps) {
  const mode = useAgentContext((state) => state.editor?.modalMode ?? 'create');
  const { askToLeave, question } = useLeaveEditor(onClose);
  return (
    <section className={styles.sidebar} aria-label={TITLES[isLoading ? 'edit' : mode]}>
      <header>
        <h2 className={styles.title}>{TITLES[isLoading ? 'edit' : mode]}</h2>
        <IconButton Icon={X} label="关闭" onClick={isLoading ? onClose : askToLeave} />
      </header>
      {isLoading ? <LoadingComponent isModal={false} /> : <CreateAgentView variant="embedded" />}
      {question}
    </section>
  );
}
