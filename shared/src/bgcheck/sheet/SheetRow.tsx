import { Pencil, X } from 'lucide-react';
import { memo } from 'react';
import { IconButton } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import type { BackgroundCheckSheetRow } from '../types';
import { extraSummary } from './rows';
import styles from './sheet.module.css';

interface SheetRowProps {
  row: BackgroundCheckSheetRow;
  isSelected: boolean;
  isDisabled: boolean;
  // Must be stable functions, so that only the changed row re-renders.
  onToggle: (row: number) => unknown;
  onEdit: (row: number) => unknown;
  onRemove: (row: number) => unknown;
}

export const SheetRow = memo(function SheetRow(props: SheetRowProps) {
  const { row, isSelected, isDisabled, onToggle, onEdit, onRemove } = props;
  const { row_no: number, company_name: name } = row;
  const details = extraSummary(row.extra) || (row.raw_row === name ? '' : row.raw_row);
  return (
    <li className={styles.row} data-invalid={!row.valid || undefined}>
      <Checkbox
        hidesLabel
        label={`${isSelected ? '取消选择' : '选择'}第 ${number} 行`}
        checked={isSelected}
        disabled={isDisabled || !row.valid}
        onChange={() => onToggle(number)}
      />
      <span className={styles.number}>{number}</span>
      <span className={styles.company}>
        <span>
          <span title={name}>{name || '（缺少公司名）'}</span>
          {row.duplicate ? <b data-kind="duplicate">重复</b> : null}
          {row.likely_header ? <b>疑似表头</b> : null}
          {row.valid ? null : <b data-kind="invalid">缺公司名</b>}
        </span>
        {details ? <small title={details}>{details}</small> : null}
      </span>
      <span className={styles.contact}>
        <span title={row.domain ?? ''}>{row.domain || '—'}</span>
        <span title={row.email ?? ''}>{row.email || '—'}</span>
      </span>
      <IconButton
        Icon={Pencil}
        label={`编辑第 ${number} 行`}
        disabled={isDisabled}
        onClick={() => onEdit(number)}
      />
      <IconButton
        Icon={X}
        label={`移除第 ${number} 行`}
        disabled={isDisabled}
        onClick={() => onRemove(number)}
      />
    </li>
  );
});
