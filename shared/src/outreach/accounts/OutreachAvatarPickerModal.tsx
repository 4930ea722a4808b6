import { ControlGroup } from '@/design/controls/group';
import { GeneralModal } from '@/design/controls/modal';
import { getOutreachAvatarSource, OUTREACH_AVATAR_IDS } from '@/design/values/agent-avatar';
import styles from './accounts.module.css';
import type { OutreachAvatarPickerModalProps } from './props';

/** Selects an assistant's avatar and closes. */
export const OutreachAvatarPickerModal = ({
  selectedAvatarId,
  onSelect,
  onClose,
}: OutreachAvatarPickerModalProps) => (
  <GeneralModal
    visible
    onClose={onClose}
    title="选择头像"
    titleCenter
    glass
    width={360}
    maxWidth="92%"
    showButton={false}
    formContent={
      <ControlGroup role="radiogroup" label="头像" className={styles.avatars}>
        {OUTREACH_AVATAR_IDS.map((id, index) => (
          <button
            key={id}
            type="button"
            role="radio"
            aria-checked={id === selectedAvatarId}
            aria-label={`头像 ${index + 1}`}
            className={styles.avatar}
            onClick={() => {
              onSelect(id);
              onClose();
            }}
          >
            <img src={getOutreachAvatarSource(id).uri} width={39} height={39} alt="" />
          </button>
        ))}
      </ControlGroup>
    }
  />
);
