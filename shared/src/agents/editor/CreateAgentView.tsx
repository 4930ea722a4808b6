import { useEffect } from 'react';
import { Spinner } from '@/design/controls/loading';
import { useAgentContext } from '../store';
import { CreateAgentFormStep } from './CreateAgentFormStep';
import styles from './editor.module.css';
import type { CreateAgentViewProps } from './props';
import { AgentPendingAutofillModal } from './smart-fill/AgentPendingAutofillModal';

/** The open form, covered during a smart fill. */
export function CreateAgentView({ variant = 'page' }: CreateAgentViewProps) {
  const editor = useAgentContext((state) => state.editor);
  const setVisible = useAgentContext((state) => state.setFormVisible);
  const applyPending = useAgentContext((state) => state.applyPendingAutofill);
  const discardPending = useAgentContext((state) => state.discardPendingAutofill);
  useEffect(() => {
    setVisible(true);
    return () => setVisible(false);
  }, [setVisible]);
  if (!editor) return null;
  const { key, smartFill } = editor;
  const isFilling = smartFill === 'running';
  const pendingAutofillResult = isFilling ? null : smartFill;
  return (
    <div className={styles.view}>
      <div className={styles.form} inert={isFilling}>
        <CreateAgentFormStep key={key} editor={editor} variant={variant} />
      </div>
      {isFilling ? (
        <div className={styles.veil}>
          <div role="status">
            <Spinner size={36} />
            <b>智能填写中...</b>
            <span>智能填写流程可能需要花费1~2分钟</span>
          </div>
        </div>
      ) : null}
      <AgentPendingAutofillModal
        visible={pendingAutofillResult !== null}
        sourceUrl={pendingAutofillResult?.url ?? ''}
        onApply={() => void applyPending()}
        onDiscard={discardPending}
      />
    </div>
  );
}
