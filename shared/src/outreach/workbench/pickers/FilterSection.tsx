import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';
import styles from './pickers.module.css';

interface FilterSectionProps {
  title: string;
  collapsed: boolean;
  onToggle: () => void;
  children: ReactNode;
}

/** A collapsible section of the filter. */
export const FilterSection = ({ title, collapsed, onToggle, children }: FilterSectionProps) => (
  <section className={styles.section}>
    <button
      type="button"
      aria-expanded={!collapsed}
      aria-label={`${collapsed ? '展开' : '收起'} ${title}`}
      onClick={onToggle}
    >
      {title}
      <ChevronDown size={16} aria-hidden />
    </button>
    {collapsed ? null : <div>{children}</div>}
  </section>
);
