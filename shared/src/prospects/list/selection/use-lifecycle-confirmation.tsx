import { useState, type ReactNode } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import type { ProspectCompany } from '../../data/company';
import type { LifecycleChange } from '../props';

type Kind = 'trash' | 'restore';
interface Confirmation {
  kind: Kind;
  title: string;
  text: string;
  onConfirm: () => unknown;
}

const getProspectLifecycleConfirmText = (kind: string): string =>
  kind === 'restore' ? '恢复' : '移入回收站';

const titleOf = (kind: Kind) => (kind === 'restore' ? '恢复潜客' : '移入回收站');
const nameOf = ({ display_name, domain }: ProspectCompany) => display_name || domain || '该潜客';

interface Lifecycle {
  confirmOne: (kind: Kind, company: ProspectCompany) => void;
  confirmMany: (kind: Kind, ids: readonly number[], onChanged: () => void) => void;
  dialog: ReactNode;
}

/** Shows a confirmation before companies are moved to the recycle bin or restored. */
export function useLifecycleConfirmation(changes: Record<Kind, LifecycleChange | undefined>): Lifecycle {
  const [confirmation, setConfirmation] = useState<Confirmation | null>(null);
  const close = () => setConfirmation(null);
  return {
    confirmOne: (kind, company) =>
      setConfirmation({
        kind,
        title: titleOf(kind),
        text:
          kind === 'restore'
            ? `确认恢复「${nameOf(company)}」吗？`
            : `确认将「${nameOf(company)}」移入回收站吗？之后可在回收站中恢复。`,
        onConfirm: () => changes[kind]?.([company.id]),
      }),
    confirmMany: (kind, ids, onChanged) =>
      setConfirmation({
        kind,
        title: titleOf(kind),
        text:
          kind === 'restore'
            ? `确认恢复选中的 ${ids.length} 条潜客吗？`
            : `确认将选中的 ${ids.length} 条潜客移入回收站吗？之后可在回收站中恢复。`,
        onConfirm: async () => {
          if (await changes[kind]?.(ids)) onChanged();
        },
      }),
    dialog: confirmation ? (
      <ConfirmDialog
        onClose={close}
        title={confirmation.title}
        description={confirmation.text}
        confirmText={getProspectLifecycleConfirmText(confirmation.kind)}
        isDanger={confirmation.kind === 'trash'}
        onConfirm={() => {
          close();
          void confirmation.onConfirm();
        }}
        maxWidth={440}
      />
    ) : null,
  };
}
