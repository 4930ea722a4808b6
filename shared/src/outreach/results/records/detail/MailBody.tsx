import { withBreaks } from '@/design/controls/text/with-breaks';
import { WebRichTextViewer } from '@/design/mail-html/viewer';
import type { OutreachBilingual } from '../../../bilingual';
import styles from './timeline.module.css';

interface MailBodyProps {
  /** HTML or text, as it was written. */
  source: string;
  bilingual: OutreachBilingual;
  /** Which of the translated texts it is. */
  at: number;
  empty: string;
  /** Somebody else wrote it. */
  isForeign?: boolean;
}

/** A mail of whatever origin: it runs nothing, covers nothing and tells nobody that it is read. */
export function MailBody({ source, bilingual, at, empty, isForeign = false }: MailBodyProps) {
  if (!source) return <p className={styles.none}>{empty}</p>;
  if (bilingual.mode === 'target')
    return <p className={styles.translated}>{withBreaks(bilingual.rows[at] ?? '')}</p>;
  return <WebRichTextViewer value={source} fontSize={13} emptyText={empty} blocksRemoteImages={isForeign} />;
}
