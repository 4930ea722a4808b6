import { ChevronRight, ChevronUp } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import styles from './rows.module.css';

interface SectionToggleProps {
  title: string;
  label?: string;
  isExpanded: boolean;
  onToggle: () => void;
  hint?: string;
  end?: ReactNode;
}

/** Expands or collapses a section of the list. */
export function SectionToggle({ title, label, isExpanded, onToggle, hint, end }: SectionToggleProps) {
  const Chevron = isExpanded ? ChevronUp : ChevronRight;
  return (
    <div className={styles.section}>
      <div className={styles.sectionHead}>
        <button
          type="button"
          className={styles.toggle}
          aria-label={label}
          aria-expanded={isExpanded}
          onClick={onToggle}
        >
          <Chevron size={16} aria-hidden />
          {title}
        </button>
        {end}
      </div>
      {hint ? <p>{hint}</p> : null}
    </div>
  );
}

interface RelatedToggleProps {
  count: number;
  onlyReference: boolean;
  isExpanded: boolean;
  onToggle: () => void;
}

const RELATED_HINT = '行业等条件匹配，但未满足联系人要求，不收取小鱼干。';

/** The header of the section with related companies. */
export const RelatedToggle = ({ count, onlyReference, isExpanded, onToggle }: RelatedToggleProps) => (
  <SectionToggle
    title={`其他相关公司 ${count} 家`}
    label={`其他相关公司 ${count} 家，${isExpanded ? '收起' : '展开'}`}
    isExpanded={isExpanded}
    onToggle={onToggle}
    hint={onlyReference ? `本次没有完全匹配的客户；以下公司${RELATED_HINT}` : RELATED_HINT}
  />
);

export const MoreCustomersButton = ({ onPress, isFilled }: { onPress: () => void; isFilled?: boolean }) => (
  <Button size="small" tone={isFilled ? 'primary' : 'plain'} onClick={onPress}>
    获取更多客户
  </Button>
);
