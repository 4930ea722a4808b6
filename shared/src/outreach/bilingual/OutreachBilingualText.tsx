import type { ReactNode } from 'react';
import styles from './bilingual.module.css';
import { OutreachBilingualSegments } from './OutreachBilingualSegments';
import { useOutreachBilingual } from './use-bilingual';

interface OutreachBilingualTextProps {
  texts: readonly string[];
  /** Renders the texts in the selected language. */
  children: (texts: readonly string[]) => ReactNode;
}

/** Texts with a switch between the original and the Chinese translation above them. */
export function OutreachBilingualText({ texts, children }: OutreachBilingualTextProps) {
  const bilingual = useOutreachBilingual(texts);
  return (
    <div className={styles.block}>
      <OutreachBilingualSegments bilingual={bilingual} />
      {children(bilingual.rows)}
    </div>
  );
}
