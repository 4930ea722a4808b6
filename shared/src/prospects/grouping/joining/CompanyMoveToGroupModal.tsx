import { useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother } from '@/core/ownership';
import { FormDialog } from '@/design/controls/modal';
import type { ProspectCompany } from '../../data/company';
import { useCompany } from '../../store/use-company';
import { MoveToPool } from './MoveToPool';
import { MoveToSeaGroup } from './MoveToSeaGroup';
import type { CompanyMoveToGroupModalProps, MoveProps } from '../props';
import styles from '../dialogs.module.css';

const TITLES = { sea: '添加到公海', pool: '添加到触达池', both: '移动到' };

/** Adds a company to a group or an assistant's pool, or removes it from its group. */
export function CompanyMoveToGroupModal(props: CompanyMoveToGroupModalProps) {
  const { company: initialCompany, kind, onClose, onMoved } = props;
  const [running, setRunning] = useState<string | null>(null);
  /** The changes made here. The store has them too, but only if one of its lists contains the company. */
  const [changed, setChanged] = useState<Partial<ProspectCompany>>({});
  const company = { ...useCompany(initialCompany.id, initialCompany), ...changed };
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const moveProps: MoveProps = {
    company,
    running,
    async run(name, work) {
      if (running !== null) return;
      setRunning(name);
      await work();
      setRunning(null);
    },
    onMoved(part) {
      setChanged((before) => ({ ...before, ...part }));
      onMoved(part);
    },
    onClose,
  };
  return (
    <FormDialog
      visible
      isBusy={running !== null}
      onClose={onClose}
      title={TITLES[kind]}
      width={420}
      maxBodyHeight={420}
      head={<p className={styles.company}>{company.display_name || '-'}</p>}
    >
      {kind === 'pool' ? null : belongsToAnother(company, userId) ? (
        <section>
          <h3 className={styles.title}>公海分组</h3>
          <p className={styles.none}>这是其他成员的潜客，只能由本人分组</p>
        </section>
      ) : (
        <MoveToSeaGroup {...moveProps} />
      )}
      {kind === 'sea' ? null : <MoveToPool {...moveProps} />}
    </FormDialog>
  );
}
