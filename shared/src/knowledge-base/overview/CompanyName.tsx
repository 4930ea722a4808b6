import { useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { IconButton } from '@/design/controls/button';
import { showGlobalToast } from '@/design/theme';
import { Pencil } from 'lucide-react';
import { useIsMounted } from '@/platform/use-is-mounted';
import { KbButton, KbTextField } from '../kit';
import styles from './hero.module.css';
import type { KbOverviewPageProps } from './props';

/** The typed name. Not stored on the device, because another window would then open the field as well. */
const useNameDraft = defineDraft<string>('company_name', () => null);

/** The state of renaming. It lives in the page because the build banner replaces the field during a build. */
export function useRenameField({ displayName, onRenameDisplayName: rename }: KbOverviewPageProps) {
  const typedName = useNameDraft('own');
  const [isOpen, setOpen] = useState(false);
  /** Null while the name is not edited. */
  const draft = typedName.value ?? (isOpen ? displayName : null);
  const [error, setError] = useState<string | null>(null);
  const [isSaving, setIsSaving] = useState(false);
  const isMounted = useIsMounted();
  const edit = (name: string | null) => {
    setOpen(name !== null);
    setError(null);
    // If the company is renamed elsewhere, an unedited field shows the new name.
    if (name === null || name === displayName) typedName.discard();
    else typedName.save(name);
  };
  const save = async () => {
    if (isSaving || draft === null || !rename) return;
    const name = draft.trim();
    if (!name) return setError('请输入企业名称');
    if (name === displayName) return edit(null);
    setError(null);
    setIsSaving(true);
    const { ok, error: failureReason } = await rename(name);
    setIsSaving(false);
    // Keeps the field open if the user has typed on meanwhile.
    if (ok) {
      if (typedName.read() === draft) edit(null);
    } else {
      const reason = failureReason || '改名失败，请稍后重试';
      setError(reason);
      // The error below the field is not visible after the user has left the view.
      if (!isMounted()) showGlobalToast(reason, 'error');
    }
  };
  return { draft, error, isSaving, edit, save };
}

interface CompanyNameProps {
  displayName: string;
  canRename: boolean;
  renaming: ReturnType<typeof useRenameField>;
}
/** The company's name, which can be edited in place. */
export function CompanyName({ displayName, canRename, renaming }: CompanyNameProps) {
  const { draft, error, isSaving, edit, save } = renaming;
  const [isOpenedByUser, setOpenedByUser] = useState(false);
  const cancel = () => edit(null);

  if (draft === null || !canRename)
    return (
      <h2 className={styles.name}>
        <span title={displayName}>{displayName}</span>
        {canRename ? (
          <IconButton
            Icon={Pencil}
            label="修改企业名称"
            onClick={() => {
              setOpenedByUser(true);
              edit(displayName);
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
          onChange={edit}
          onSubmit={() => void save()}
          onEscape={() => (isSaving ? undefined : cancel())}
          takesFocus={isOpenedByUser}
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
        <KbButton label="取消" variant="ghost" small disabled={isSaving} onPress={cancel} />
      </div>
      {error ? (
        <p className={styles.error} role="alert">
          {error}
        </p>
      ) : null}
    </>
  );
}
