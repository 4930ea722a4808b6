import { Button } from '@/design/controls/button';
import { GeneralInput } from '@/design/controls/input';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './feedback.module.css';

/** Why the user has chosen a rating. */
export interface Reason {
  tags: readonly string[];
  text: string;
}

interface FollowUpProps {
  /** Label of the chosen rating. */
  chosen: string;
  tags: readonly { label: string; value: string }[];
  placeholder: string;
  reason: Reason;
  onChange: (reason: Reason) => void;
  isSending: boolean;
  onSend: () => unknown;
  onBack: () => void;
}

/** Asks for reasons after the user has chosen a rating. */
export function FollowUp({
  chosen,
  tags,
  placeholder,
  reason,
  onChange,
  isSending,
  onSend,
  onBack,
}: FollowUpProps) {
  const toggle = (value: string) =>
    onChange({
      ...reason,
      tags: reason.tags.includes(value)
        ? reason.tags.filter((tag) => tag !== value)
        : [...reason.tags, value],
    });
  return (
    <div className={styles.followUp}>
      {tags.length ? (
        <div className={styles.chips}>
          {tags.map(({ label, value }) => (
            <GeneralPressable
              key={value}
              className={styles.chip}
              accessibilityRole="checkbox"
              webDomProps={{ 'aria-checked': reason.tags.includes(value) }}
              onPress={() => toggle(value)}
            >
              {label}
            </GeneralPressable>
          ))}
        </div>
      ) : null}
      <GeneralInput
        value={reason.text}
        onChangeText={(text) => onChange({ ...reason, text })}
        multiline
        numberOfLines={2}
        maxLength={300}
        fontSize={14}
        paddingVertical={8}
        paddingHorizontal={12}
        borderRadius={8}
        backgroundColor="bg_1"
        borderColor="var(--c-border-1)"
        placeholder={placeholder}
        accessibilityLabel={placeholder}
      />
      <footer>
        <Button tone="primary" size="small" disabled={isSending} onClick={onSend}>
          提交反馈
        </Button>
        <Button tone="quiet" size="small" onClick={onBack}>
          返回
        </Button>
        <span className={styles.hint}>已选：{chosen}</span>
      </footer>
    </div>
  );
}
