import { useEffect, useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralTextInput } from '@/design/controls/field';
import { scrollIntoViewRef } from '@/design/controls/scroll/scroll-to-error';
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

/** Reduces a pasted address to its domain. */
const domainOf = (input: string | null): string | null =>
  parseCompanyLine(input ?? '')?.domain ?? (input?.trim() || null);
const normalizeChange = ({ company_name, domain, email }: RowChange): RowChange => ({
  company_name: company_name.trim(),
  domain: domainOf(domain),
  email: email?.trim() || null,
});
const isSame = (one: RowChange, other: RowChange): boolean =>
  JSON.stringify(normalizeChange(one)) === JSON.stringify(normalizeChange(other));

/** Edits a row of a table. Edits are also saved when the focus leaves the editor; only "取消" reverts them. */
export function RowEditor({ row, onChange, onClose }: RowEditorProps) {
  const [initialRow] = useState(row);
  const [name, setName] = useState(row.company_name);
  const [domain, setDomain] = useState(row.domain ?? '');
  const [email, setEmail] = useState(row.email ?? '');
  const [showsErrors, setShowsErrors] = useState(false);
  const lacksName = showsErrors && !name.trim();
  const form = useRef<HTMLFormElement>(null);
  useReturnFocus(form, true);
  useEffect(() => {
    form.current?.querySelector('input')?.focus({ preventScroll: true });
    scrollIntoViewRef(form.current);
  }, []);

  const edited = normalizeChange({ company_name: name, domain, email });
  const saveIfChanged = (change: RowChange) => {
    if (!isSame(change, row)) onChange(normalizeChange(change));
  };
  const save = () => {
    if (!edited.company_name) return setShowsErrors(true);
    onChange(edited);
    onClose();
  };
  const cancel = () => {
    saveIfChanged(initialRow);
    onClose();
  };
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- it only observes the focus
    <form
      ref={form}
      className={styles.editor}
      noValidate
      onBlur={(event) => {
        if (edited.company_name && hasFocusLeft(event)) saveIfChanged(edited);
      }}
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
