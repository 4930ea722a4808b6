import { useState } from 'react';
import { IconButton } from '@/design/controls/button';
import { showGlobalToast } from '@/design/theme';
import { Pencil } from 'lucide-react';
import { useStillOpen } from '@/platform/use-still-open';
import { KbButton, KbTextField } from '../kit';
import styles from './hero.module.css';
import type { KbOverviewPageProps } from './props';

/** The name that is being written; kept while a build takes the place of the field. */
export function useNaming({ displayName, onRenameDisplayName: rename }: KbOverviewPageProps) {
  /** Null while nobody writes. */
  const [draft, setDraft] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [isSaving, setIsSaving] = useState(false);
  const isHere = useStillOpen();
  // Renamed elsewhere while the field stood open: the old name, untouched, must not be saved over the new one.
  const [known, setKnown] = useState(displayName);
  if (known !== displayName) {
    setKnown(displayName);
    if (draft === known) setDraft(displayName);
  }
  const write = (name: string | null) => {
    setDraft(name);
    setError(null);
  };
  const save = async () => {
    if (isSaving || draft === null || !rename) return;
    const name = draft.trim();
    if (!name) return setError('请输入企业名称');
    if (name === displayName) return write(null);
    setError(null);
    setIsSaving(true);
    const { ok, error: refusal } = await rename(name);
    setIsSaving(false);
    // Whoever has gone on writing meanwhile is not interrupted.
    if (ok) setDraft((now) => (now === draft ? null : now));
    else {
      const reason = refusal || '改名失败，请稍后重试';
      setError(reason);
      // Whoever has gone on to another view takes the name for stored.
      if (!isHere()) showGlobalToast(reason, 'error');
    }
  };
  return { draft, error, isSaving, write, save };
}

interface CompanyNameProps {
  displayName: string;
  canRename: boolean;
  naming: ReturnType<typeof useNaming>;
}
/** The company's name, which can be written anew in its place. */
export function CompanyName({ displayName, canRename, naming }: CompanyNameProps) {
  const { draft, error, isSaving, write, save } = naming;
  const [isAskedFor, setAskedFor] = useState(false);
  const leave = () => write(null);

  if (draft === null)
    return (
      <h2 className={styles.name}>
        <span title={displayName}>{displayName}</span>
        {canRename ? (
          <IconButton
            Icon={Pencil}
            label="修改企业名称"
            onClick={() => {
              setAskedFor(true);
              write(displayName);
            }}
          />
        ) : null}
      </h2>
    );
  return (
    <>
      <div className={styles.rename}>
        <KbTextField
          value={draft}
          onChange={write}
          onSubmit={() => void save()}
          onEscape={() => (isSaving ? undefined : leave())}
          takesFocus={isAskedFor}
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
