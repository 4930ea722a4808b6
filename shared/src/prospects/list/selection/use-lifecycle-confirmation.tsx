import { useState, type ReactNode } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import type { LifecycleAction } from '../../data/calls/companies';
import type { ProspectCompany } from '../../data/company';
import type { LifecycleChange } from '../props';

const TEXTS = {
  trash: {
    title: '移入回收站',
    confirm: '移入回收站',
    question: (companies: string) => `确认将${companies}移入回收站吗？之后可在回收站中恢复。`,
  },
  restore: {
    title: '恢复潜客',
    confirm: '恢复',
    question: (companies: string) => `确认恢复${companies}吗？`,
  },
};

interface Confirmation {
  action: LifecycleAction;
  /** The companies in the question. */
  companies: string;
  onConfirm: () => unknown;
}

interface Lifecycle {
  confirmOne: (action: LifecycleAction, company: ProspectCompany) => void;
  /** @param readIds returns the companies that are still selected */
  confirmMany: (action: LifecycleAction, readIds: () => readonly number[], onChanged: () => void) => void;
  dialog: ReactNode;
}

/** Shows a confirmation before companies are moved to the recycle bin or restored. */
export function useLifecycleConfirmation(
  changes: Record<LifecycleAction, LifecycleChange | undefined>,
): Lifecycle {
  const [confirmation, setConfirmation] = useState<Confirmation | null>(null);
  const close = () => setConfirmation(null);
  const texts = confirmation && TEXTS[confirmation.action];
  return {
    confirmOne: (action, { id, display_name, domain }) =>
      setConfirmation({
        action,
        companies: `「${display_name || domain || '该潜客'}」`,
        onConfirm: () => changes[action]?.([id]),
      }),
    confirmMany: (action, readIds, onChanged) =>
      setConfirmation({
        action,
        companies: `选中的 ${readIds().length} 条潜客`,
        onConfirm: async () => {
          if (await changes[action]?.(readIds())) onChanged();
        },
      }),
    dialog: texts ? (
      <ConfirmDialog
        onClose={close}
        title={texts.title}
        description={texts.question(confirmation.companies)}
        confirmText={texts.confirm}
        isDanger={confirmation.action === 'trash'}
        onConfirm={() => {
          close();
          void confirmation.onConfirm();
        }}
        maxWidth={440}
      />
    ) : null,
  };
}
