import { ArrowLeft } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { usePhoneBindUpgrade } from './phone-bind-context';
import styles from './phone-bind.module.css';

export function BackHeader({ title }: { title: string }) {
  const resetToIntro = usePhoneBindUpgrade((state) => state.resetToIntro);
  const isSubmitting = usePhoneBindUpgrade((state) => state.isSubmitting);
  return (
    <div className={styles.header}>
      <GeneralPressable
        className={styles.back}
        accessibilityLabel="返回"
        disabled={isSubmitting}
        onPress={resetToIntro}
      >
        <ArrowLeft size={18} aria-hidden />
      </GeneralPressable>
      <h2>{title}</h2>
    </div>
  );
}
