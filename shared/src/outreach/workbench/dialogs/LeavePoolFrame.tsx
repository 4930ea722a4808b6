import { useAuthContext } from '@/core/auth';
import { Button } from '@/design/controls/button';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralMultiSelect } from '@/design/controls/select';
import { ownerOfBatch } from '@/prospects/grouping/tagging/owner-of-batch';
import { useOfferedTags } from '@/prospects/grouping/tagging/use-offered-tags';
import { useCustomerContext } from '@/prospects/store/store';
import type { ReactNode } from 'react';
import type { OutreachPoolMember } from '../../model/member';
import styles from './confirm.module.css';

interface LeavePoolFrameProps {
  members: readonly OutreachPoolMember[];
  title: string;
  hint: string;
  busy: boolean;
  confirmText: string;
  busyText?: string | undefined;
  tagIds: number[];
  onTagsChange: (ids: number[]) => void;
  onClose: () => void;
  onConfirm: () => unknown;
  children?: ReactNode;
}

/**
 * Frame of the dialogs that remove companies from their pool. A click on the backdrop does not close it, so that a
 * half-written reason is not lost.
 */
export function LeavePoolFrame(props: LeavePoolFrameProps) {
  const { title, hint, busy, confirmText, busyText = '处理中...', tagIds, onTagsChange, children } = props;
  const companies = useCustomerContext((state) => state.companies);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  // An administrator's own tags do not belong on a colleague's companies.
  const owner = ownerOfBatch(
    companies,
    props.members.map(({ company_basic_id }) => company_basic_id),
  );
  const { offered } = useOfferedTags(owner ?? userId);
  return (
    <GeneralModal
      visible
      title={title}
      width={560}
      maxWidth="95%"
      isBusy={busy}
      onClose={props.onClose}
      suppressInitialBackdropPressMs={Infinity}
      formContent={
        <div className={styles.form}>
          <p>{hint}</p>
          {children}
          <GeneralMultiSelect
            placeholder="附加标签（可选）"
            disabled={busy}
            options={offered.map(({ id, name }) => ({ value: String(id), label: name }))}
            value={tagIds.map(String)}
            onChange={(values) => onTagsChange(values.map(Number))}
          />
        </div>
      }
      actions={
        <Button tone="primary" disabled={busy} onClick={props.onConfirm}>
          {busy ? busyText : confirmText}
        </Button>
      }
    />
  );
}
