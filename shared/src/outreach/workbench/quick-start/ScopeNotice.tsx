import { Users } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { useQuickStartContext, useQuickStartState } from './context';
import { scopeLabel } from './options';
import styles from './quick-start.module.css';

/** Tells to which customers the assistant is limited. The user may have selected them for another way of starting. */
export function ScopeNotice() {
  const { quickStart, openScope } = useQuickStartContext();
  const draft = useQuickStartState((state) => state.draft);
  if (!draft.companyBasicIds.length && !draft.seaGroupIds.length) return null;
  return (
    <div className={styles.notice}>
      <Users size={16} aria-hidden />
      <p>现在只触达你选定的潜客</p>
      <div>
        <Button size="small" onClick={openScope}>
          {scopeLabel(draft)}
        </Button>
        <Button size="small" onClick={() => quickStart.update({ seaGroupIds: [], companyBasicIds: [] })}>
          使用全部潜客
        </Button>
      </div>
    </div>
  );
}
