import { Pencil } from 'lucide-react';
import { useState } from 'react';
import { AgentAvatar } from '@/design/icons-product/AgentAvatar';
import { OutreachAvatarPickerModal } from '../../shared-parts';
import styles from './core.module.css';

interface AvatarButtonProps {
  avatarUrl: string | null;
  size: number;
  readOnly: boolean;
  onChange: (id: string) => void;
}

/** An assistant's avatar; opens the picker. */
export function AvatarButton({ avatarUrl, size, readOnly, onChange }: AvatarButtonProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        className={styles.avatar}
        aria-label="编辑助手头像"
        disabled={readOnly}
        onClick={() => setOpen(true)}
      >
        <AgentAvatar avatarUrl={avatarUrl} size={size} borderRadius={12} />
        {readOnly ? null : (
          <i className={styles.pencil}>
            <Pencil size={11} aria-hidden />
          </i>
        )}
      </button>
      {isOpen ? (
        <OutreachAvatarPickerModal
          selectedAvatarId={avatarUrl}
          onSelect={onChange}
          onClose={() => setOpen(false)}
        />
      ) : null}
    </>
  );
}
