import { ChevronDown } from 'lucide-react';
import { useId, useState, type ReactNode } from 'react';
import styles from './frame.module.css';

interface Props {
  title: string;
  hasError?: boolean;
  defaultExpanded?: boolean;
  /** Makes the component controlled. */
  expanded?: boolean;
  onExpandedChange?: (expanded: boolean) => void;
  children: ReactNode;
}

/** A collapsible section of the agent's form. */
export function AgentFormCollapsibleSection(props: Props) {
  const { title, hasError = false, defaultExpanded = true, onExpandedChange, children } = props;
  const [isOpen, setOpen] = useState(defaultExpanded);
  const expanded = props.expanded ?? isOpen;
  const id = useId();
  const toggle = () => {
    setOpen(!expanded);
    onExpandedChange?.(!expanded);
  };
  return (
    <section className={styles.section} data-invalid={hasError || undefined} aria-label={title}>
      <h3>
        <button type="button" aria-expanded={expanded} aria-controls={id} onClick={toggle}>
          <ChevronDown size={16} aria-hidden />
          {title}
        </button>
      </h3>
      {expanded ? (
        <div id={id} className={styles.sectionBody}>
          {children}
        </div>
      ) : null}
    </section>
  );
}
