import { Download } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { GeneralPopover } from '@/design/controls/popover';
import type { OutreachDashboardV2Data } from '../../model/dashboard';
import choices from '../../parts/choice-list.module.css';
import styles from './export-menu.module.css';
import type { ExportKind } from './use-dashboard';

interface ExportMenuProps {
  counts: OutreachDashboardV2Data['export'];
  periodLabel: string;
  isExporting: boolean;
  onExport: (kind: ExportKind) => void;
}

/** Exports the mails as CSV, or figures as XLSX. */
export function ExportMenu({ counts, periodLabel, isExporting, onExport }: ExportMenuProps) {
  const [isOpen, setOpen] = useState(false);
  const files: [kind: ExportKind, label: string][] = [
    ['emails', `当前筛选结果（${counts?.email_count ?? 0} 封） CSV`],
    ['companies', `客户表现（${counts?.company_count ?? 0} 家） XLSX`],
    ['sequence', '开发信序列效果 XLSX'],
  ];
  return (
    <GeneralPopover
      visible={isOpen}
      onOpenChange={setOpen}
      placement="bottom-end"
      content={
        <div className={styles.panel}>
          <ControlGroup role="group" label="导出数据看板" className={choices.list}>
            {files.map(([kind, label]) => (
              <button
                key={kind}
                type="button"
                onClick={() => {
                  setOpen(false);
                  onExport(kind);
                }}
              >
                {label}
              </button>
            ))}
          </ControlGroup>
          <p>{counts?.period_label || periodLabel}</p>
          <p>{counts?.note || '不含邮件正文，最多 5,000 行'}</p>
        </div>
      }
    >
      <Button Icon={Download} disabled={isExporting} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isExporting ? '导出中…' : '导出'}
      </Button>
    </GeneralPopover>
  );
}
