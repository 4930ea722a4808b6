import { SquareArrowOutUpRight } from 'lucide-react';
import { navigation } from '@/routing/navigation';
import { CHAT_BASE_PATH } from '@/routing/paths';
import styles from './window.module.css';

interface CaseBarProps {
  isPhone: boolean;
  onReuse: (() => void) | undefined;
}

/** Floats over a shared chat: the way from reading to asking. */
export const CaseBar = ({ isPhone, onReuse }: CaseBarProps) => (
  <button
    type="button"
    className={styles.caseBar}
    data-glass={!isPhone || undefined}
    onClick={onReuse ?? (() => navigation.navigate(CHAT_BASE_PATH))}
  >
    <SquareArrowOutUpRight size={16} aria-hidden />
    {onReuse ? '做同款' : '去对话'}
  </button>
);
