import { useState } from 'react';
import { IconButton } from '@/design/controls/button';
import { Pencil } from 'lucide-react';
import { KbButton, KbTextField } from '../kit';
import styles from './hero.module.css';
import type { KbOverviewPageProps } from './props';

type Props = Pick<KbOverviewPageProps, 'displayName' | 'writesDisabled' | 'onRenameDisplayName'>;

/** The company's name, which can be written anew in its place. */
export function CompanyName({ displayName, writesDisabled, onRenameDisplayName: rename }: Props) {
  /** Null while nobody writes. */
  const [draft, setDraft] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [isSaving, setIsSaving] = useState(false);
  const leave = () => {
    setDraft(null);
    setError(null);
  };
  const save = async () => {
    if (isSaving || draft === null || !rename) return;
    const name = draft.trim();
    if (!name) return setError('请输入企业名称');
    if (name === displayName) return leave();
    setIsSaving(true);
    const { ok, error: refusal } = await rename(name);
    setIsSaving(false);
    if (ok) leave();
    else setError(refusal || '改名失败，请稍后重试');
  };

  if (draft === null)
    return (
      <h2 className={styles.name}>
        <span title={displayName}>{displayName}</span>
        {rename && !writesDisabled ? (
          <IconButton Icon={Pencil} label="修改企业名称" onClick={() => setDraft(displayName)} />
        ) : null}
      </h2>
    );
  return (
    <>
      <div className={styles.rename}>
        <KbTextField
          value={draft}
          onChange={(name) => {
            setDraft(name);
            setError(null);
          }}
          onSubmit={() => void save()}
          onEscape={() => (isSaving ? undefined : leave())}
          takesFocus
          maxLength={100}
          invalid={error !== null}
          accessibilityLabel="企业名称"
          placeholder="企业名称"
          style={{ flex: '1 1 180px', minWidth: 180, maxWidth: 320 }}
        />
        <KbButton
          label="保存"
          variant="primary"
          small
          loading={isSaving}
          loadingLabel="保存中…"
          onPress={save}
        />
        <KbButton label="取消" variant="ghost" small disabled={isSaving} onPress={leave} />
      </div>
      {error ? (
        <p className={styles.wrong} role="alert">
          {error}
        </p>
      ) : null}
    </>
  );
}
