import { useEffect } from 'react';
import { Spinner } from '@/design/controls/loading';
import { useAgentContext } from '../store';
import { AgentFormBody } from './AgentFormBody';
import styles from './editor.module.css';
import type { AgentFormViewProps } from './props';
import { FillResultDialog } from './smart-fill/FillResultDialog';

/** The open form, covered during a smart fill. */
export function AgentFormView({ variant = 'page' }: AgentFormViewProps) {
  const editor = useAgentContext((state) => state.editor);
  const setVisible = useAgentContext((state) => state.setFormVisible);
  const applyPending = useAgentContext((state) => state.applyFillResult);
  const discardPending = useAgentContext((state) => state.discardFillResult);
  useEffect(() => {
    setVisible(true);
    return () => setVisible(false);
  }, [setVisible]);
  if (!editor) return null;
  const { key, smartFill } = editor;
  const isFilling = smartFill === 'running';
  return (
    <div className={styles.view}>
      <div className={styles.form} inert={isFilling}>
        <AgentFormBody key={key} editor={editor} variant={variant} />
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
      <FillResultDialog
        result={isFilling ? null : smartFill}
        onApply={() => void applyPending()}
        onDiscard={discardPending}
      />
    </div>
  );
}
