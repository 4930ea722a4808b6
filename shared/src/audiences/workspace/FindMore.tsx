import { Search, X } from 'lucide-react';
import { AGENT_COPY } from '@/agents/model/texts';
import { Button, IconButton } from '@/design/controls/button';
import styles from './workspace.module.css';

interface Props {
  onStart: () => void;
  /** If set, the offer floats over the list and can be closed. Otherwise it is at the end of the list. */
  onClose?: () => void;
  isAbovePagination?: boolean;
}

/** Offers to start another run. */
export const FindMore = ({ onStart, onClose, isAbovePagination }: Props) => (
  <div
    className={styles.findMore}
    data-floats={Boolean(onClose)}
    data-raised={isAbovePagination || undefined}
  >
    <p>
      <b>想再找一批新客户？</b>
      <span>按当前条件继续找，不重复</span>
    </p>
    <Button size="small" Icon={Search} onClick={onStart}>
      {AGENT_COPY.start}
    </Button>
    {onClose ? <IconButton Icon={X} label="关闭找客浮窗" onClick={onClose} /> : null}
  </div>
);
