import { GeneralInput } from '@/design/controls/input';
import { GeneralPressable } from '@/design/controls/pressable';
import { SMALL_FIELD } from './small-field';
import styles from './interrupt-card.module.css';
import type { Answering } from './use-answering';

/** Text field for a free answer. */
export function FreeText({ draft, change, isLocked, answer }: Answering) {
  const submit = () => {
    const text = draft.text.trim();
    if (text) answer({ type: 'text_input', option: { label: text, value: text } });
  };
  return (
    <div className={styles.freeText}>
      <GeneralInput
        value={draft.text}
        onChangeText={(text) => change({ text })}
        onSubmitEditing={submit}
        placeholder="请选择一个选项，或者输入其他内容..."
        accessibilityLabel="输入其他内容"
        editable={!isLocked}
        {...SMALL_FIELD}
        flex
      />
      <GeneralPressable className={styles.confirm} disabled={!draft.text || isLocked} onPress={submit}>
        确认
      </GeneralPressable>
    </div>
  );
}
