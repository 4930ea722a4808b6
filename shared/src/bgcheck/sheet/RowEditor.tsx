import { useEffect, useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralTextInput } from '@/design/controls/field';
import { useReturnFocus } from '@/design/overlay';
import type { BackgroundCheckSheetRow } from '../types';
import type { RowChange } from './rows';
import styles from './sheet.module.css';

interface RowEditorProps {
  row: BackgroundCheckSheetRow;
  onSave: (change: RowChange) => void;
  onClose: () => void;
}

/** Corrects one row of a sheet. It keeps what is typed while the row itself changes. */
export function RowEditor({ row, onSave, onClose }: RowEditorProps) {
  const [name, setName] = useState(row.company_name);
  const [domain, setDomain] = useState(row.domain ?? '');
  const [email, setEmail] = useState(row.email ?? '');
  const [isRefused, setRefused] = useState(false);
  const lacksName = isRefused && !name.trim();
  const form = useRef<HTMLFormElement>(null);
  useReturnFocus(form, true);
  useEffect(() => form.current?.querySelector('input')?.focus(), []);

  const save = () => {
    const company_name = name.trim();
    if (!company_name) return setRefused(true);
    onSave({ company_name, domain: domain.trim() || null, email: email.trim() || null });
  };
  return (
    <form
      ref={form}
      className={styles.editor}
      noValidate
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
        <Button size="small" aria-label="取消编辑" onClick={onClose}>
          取消
        </Button>
        <Button size="small" tone="primary" type="submit" aria-label="保存这一行">
          保存
        </Button>
      </div>
    </form>
  );
}
