import { Play, Save } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { AGENT_COPY } from '../../model/texts';
import { AgentRunConsumptionBar } from './AgentRunConsumptionBar';
import styles from './frame.module.css';

interface Props {
  variant?: 'page' | 'embedded';
  isEditMode: boolean;
  readOnly?: boolean;
  isSubmitting: boolean;
  /** The agent is running; the button then opens its chat. */
  isRunning?: boolean;
  estimatedConsumption: number;
  onCancel: () => void;
  onSubmit: () => void;
  onSaveAndRun: () => void;
}

export function CreateAgentFormFooter(props: Props) {
  const { variant = 'page', isEditMode, readOnly = false, isSubmitting, isRunning = false } = props;
  return (
    <footer className={styles.footer} data-variant={variant}>
      <div className={styles.column}>
        <AgentRunConsumptionBar estimatedConsumption={props.estimatedConsumption} showPricingHint />
        <div className={styles.buttons}>
          <Button onClick={props.onCancel}>{readOnly ? '返回' : '取消'}</Button>
          {readOnly ? null : (
            <>
              <Button tone="primary" Icon={Save} disabled={isSubmitting} onClick={props.onSubmit}>
                {isEditMode ? '仅保存' : AGENT_COPY.createTask}
              </Button>
              <Button
                tone="primary"
                {...(isRunning ? {} : { Icon: Play })}
                disabled={isSubmitting && !isRunning}
                onClick={props.onSaveAndRun}
              >
                {isRunning ? <Spinner size={14} color="#fff" /> : null}
                {isRunning ? AGENT_COPY.running : AGENT_COPY.runNow}
              </Button>
            </>
          )}
        </div>
      </div>
    </footer>
  );
}
