import { ChevronDown, ChevronUp } from 'lucide-react';
import { useId, useState } from 'react';
import { classes } from '@/design/controls/style';
import type { OutreachFormSectionProps } from './props';
import styles from './section.module.css';

/** The collapsible frame of a form section; its content is mounted only while expanded. */
export function OutreachFormSection(props: OutreachFormSectionProps) {
  const { step, title, description, hasError = false, defaultExpanded = true, children } = props;
  const [isOpen, setOpen] = useState(defaultExpanded);
  const content = useId();
  // Unlike other chevrons, it points to the open content.
  const Chevron = isOpen ? ChevronDown : ChevronUp;
  return (
    <section aria-label={title} className={classes(styles.section, hasError && styles.wrong)}>
      <button
        type="button"
        className={styles.head}
        aria-label={`${isOpen ? '收起' : '展开'} ${title}`}
        aria-expanded={isOpen}
        aria-controls={content}
        onClick={() => setOpen(!isOpen)}
      >
        <b>{step}</b>
        <span className={styles.heading}>
          <strong>{title}</strong>
          {description ? <span>{description}</span> : null}
        </span>
        <Chevron size={18} aria-hidden />
      </button>
      {isOpen ? (
        <div id={content} className={styles.body}>
          {children}
        </div>
      ) : null}
    </section>
  );
}
