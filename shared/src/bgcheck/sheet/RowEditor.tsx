import { useEffect, useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralTextInput } from '@/design/controls/field';
import { useReturnFocus } from '@/design/overlay';
import { hasFocusLeft } from '@/platform/focus-left';
import { parseCompanyLine } from '../rules/company-line';
import type { BackgroundCheckSheetRow } from '../types';
import type { RowChange } from './rows';
import styles from './sheet.module.css';

interface RowEditorProps {
  row: BackgroundCheckSheetRow;
  onChange: (change: RowChange) => void;
  onClose: () => void;
}

/** A pasted address tells the same site as its domain. */
const domainOf = (typed: string | null): string | null =>
  parseCompanyLine(typed ?? '')?.domain ?? (typed?.trim() || null);
const changeOf = ({ company_name, domain, email }: RowChange): RowChange => ({
  company_name: company_name.trim(),
  domain: domainOf(domain),
  email: email?.trim() || null,
});
const isSame = (one: RowChange, other: RowChange): boolean =>
  JSON.stringify(changeOf(one)) === JSON.stringify(changeOf(other));

/**
 * Corrects one row of a sheet. It keeps what is typed while the row itself changes. Whoever goes on without saving, to another
 * row or to have the companies checked, means what stands here.
 */
export function RowEditor({ row, onChange, onClose }: RowEditorProps) {
  const [first] = useState(row);
  const [name, setName] = useState(row.company_name);
  const [domain, setDomain] = useState(row.domain ?? '');
  const [email, setEmail] = useState(row.email ?? '');
  const [isRefused, setRefused] = useState(false);
  const lacksName = isRefused && !name.trim();
  const form = useRef<HTMLFormElement>(null);
  useReturnFocus(form, true);
  useEffect(() => form.current?.querySelector('input')?.focus(), []);

  const typed = changeOf({ company_name: name, domain, email });
  const keep = (change: RowChange) => (isSame(change, row) ? undefined : onChange(changeOf(change)));
  const save = () => {
    if (!typed.company_name) return setRefused(true);
    onChange(typed);
    onClose();
  };
  const cancel = () => {
    keep(first);
    onClose();
  };
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- it only hears that the focus leaves
    <form
      ref={form}
      className={styles.editor}
      noValidate
      onBlur={(event) => (typed.company_name && hasFocusLeft(event) ? keep(typed) : undefined)}
      onSubmit={(event) => {
        event.preventDefault();
        save();
      }}
    >
      <strong>编辑第 {row.row_no} 行</strong>
      <GeneralTextInput
        value={name}
        onChangeText={setName}
        placeholder="公司名称"
        accessibilityLabel="公司名称"
        maxLength={512}
        hasError={lacksName}
      />
      <div className={styles.pair}>
        <GeneralTextInput
          value={domain}
          onChangeText={setDomain}
          placeholder="域名"
          accessibilityLabel="域名"
          keyboardType="url"
          maxLength={512}
        />
        <GeneralTextInput
          value={email}
          onChangeText={setEmail}
          placeholder="邮箱"
          accessibilityLabel="邮箱"
          keyboardType="email-address"
          maxLength={254}
        />
      </div>
      <div className={styles.foot}>
        {lacksName ? <span role="alert">公司名称不能为空</span> : null}
        <Button size="small" aria-label="取消编辑" onClick={cancel}>
          取消
        </Button>
        <Button size="small" tone="primary" type="submit" aria-label="保存这一行">
          保存
        </Button>
      </div>
    </form>
  );
}
