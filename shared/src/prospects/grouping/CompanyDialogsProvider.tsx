import { createContext, useContext, useMemo, useState, type ReactNode } from 'react';
import type { ProspectCompany } from '../data/company';
import { CompanyMoveToGroupModal, CompanyTagAssignmentModal } from '../shared-parts';
import { useCustomerContext } from '../store/store';
import type { GroupKind } from './props';

interface CompanyDialogs {
  openTags(company: ProspectCompany): void;
  openGroup(company: ProspectCompany, kind?: GroupKind | 'both'): void;
}

interface Open {
  kind: 'tags' | GroupKind | 'both';
  company: ProspectCompany;
}

const Context = createContext<CompanyDialogs | null>(null);

/**
 * Dialogs for one company, shared by a whole list or profile: they stay open when their row is unmounted, and presses
 * inside do not reach the row.
 */
export function CompanyDialogsProvider({ children }: { children: ReactNode }) {
  const patchCompany = useCustomerContext((state) => state.patchCompany);
  const [open, setOpen] = useState<Open | null>(null);
  const dialogs = useMemo<CompanyDialogs>(
    () => ({
      openTags: (company) => setOpen({ kind: 'tags', company }),
      openGroup: (company, kind = 'both') => setOpen({ kind, company }),
    }),
    [],
  );
  const close = () => setOpen(null);
  return (
    <Context.Provider value={dialogs}>
      {children}
      {open?.kind === 'tags' ? <CompanyTagAssignmentModal company={open.company} onClose={close} /> : null}
      {open && open.kind !== 'tags' ? (
        <CompanyMoveToGroupModal
          company={open.company}
          kind={open.kind}
          onClose={close}
          onMoved={(part) => patchCompany(open.company.id, part)}
        />
      ) : null}
    </Context.Provider>
  );
}

export function useCompanyDialogs(): CompanyDialogs {
  const dialogs = useContext(Context);
  if (!dialogs) throw new Error('useCompanyDialogs must be used within a CompanyDialogsProvider');
  return dialogs;
}
