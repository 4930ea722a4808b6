import type { CSSProperties, ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import styles from './bilingual.module.css';
import { OutreachBilingualSegments } from './OutreachBilingualSegments';
import type { BilingualMode } from './translations';
import { useOutreachBilingual } from './use-bilingual';

interface OutreachBilingualTextProps {
  texts: readonly string[];
  children: (rows: readonly string[], mode: BilingualMode) => ReactNode;
  /** Rendered to the right of the switch. */
  actions?: ReactNode;
  compact?: boolean;
  style?: CSSProperties;
}

/** Texts with a switch between the original and the Chinese translation above them. */
export function OutreachBilingualText(props: OutreachBilingualTextProps) {
  const { texts, children, actions, compact = false, style } = props;
  const bilingual = useOutreachBilingual(texts);
  return (
    <div className={styles.block} style={style}>
      <div className={classes(styles.head, compact && styles.compactHead)}>
        <OutreachBilingualSegments bilingual={bilingual} compact={compact} />
        {actions}
      </div>
      {children(bilingual.rows, bilingual.mode)}
    </div>
  );
}
