import { useState, type ReactNode } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import type { ProspectCompany } from '../../data/company';
import type { LifecycleChange } from '../props';

type Kind = 'trash' | 'restore';
interface Question {
  kind: Kind;
  title: string;
  text: string;
  agree: () => unknown;
}

export const getProspectLifecycleConfirmText = (kind: string): string =>
  kind === 'restore' ? '恢复' : '移入回收站';

const titleOf = (kind: Kind) => (kind === 'restore' ? '恢复潜客' : '移入回收站');
const nameOf = ({ display_name, domain }: ProspectCompany) => display_name || domain || '该潜客';

interface Lifecycle {
  askForOne: (kind: Kind, company: ProspectCompany) => void;
  askForMany: (kind: Kind, ids: readonly number[], onChanged: () => void) => void;
  dialog: ReactNode;
}

/** Asks before companies go into the recycle bin or come back. */
export function useLifecycle(changes: Record<Kind, LifecycleChange | undefined>): Lifecycle {
  const [question, setQuestion] = useState<Question | null>(null);
  const close = () => setQuestion(null);
  return {
    askForOne: (kind, company) =>
      setQuestion({
        kind,
        title: titleOf(kind),
        text:
          kind === 'restore'
            ? `确认恢复「${nameOf(company)}」吗？`
            : `确认将「${nameOf(company)}」移入回收站吗？之后可在回收站中恢复。`,
        agree: () => changes[kind]?.([company.id]),
      }),
    askForMany: (kind, ids, onChanged) =>
      setQuestion({
        kind,
        title: titleOf(kind),
        text:
          kind === 'restore'
            ? `确认恢复选中的 ${ids.length} 条潜客吗？`
            : `确认将选中的 ${ids.length} 条潜客移入回收站吗？之后可在回收站中恢复。`,
        agree: async () => {
          if (await changes[kind]?.(ids)) onChanged();
        },
      }),
    dialog: question ? (
      <ConfirmDialog
        onClose={close}
        title={question.title}
        description={question.text}
        confirmText={getProspectLifecycleConfirmText(question.kind)}
        isDanger={question.kind === 'trash'}
        onConfirm={() => {
          close();
          void question.agree();
        }}
        maxWidth={440}
      />
    ) : null,
  };
}
