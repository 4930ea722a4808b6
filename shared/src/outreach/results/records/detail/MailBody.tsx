import { withBreaks } from '@/design/controls/text/with-breaks';
import { WebRichTextViewer } from '@/design/mail-html/viewer';
import type { OutreachBilingual } from '../../../bilingual';
import styles from './timeline.module.css';

interface MailBodyProps {
  /** The original HTML or text. */
  source: string;
  bilingual: OutreachBilingual;
  /** Index in the translated texts. */
  index: number;
  empty: string;
  /** Written by the customer; remote images are blocked. */
  isForeign?: boolean;
}

/** Renders a mail's text in the original or translated. The viewer sanitizes the HTML. */
export function MailBody({ source, bilingual, index, empty, isForeign = false }: MailBodyProps) {
  if (!source) return <p className={styles.none}>{empty}</p>;
  if (bilingual.isTranslated)
    return <p className={styles.translated}>{withBreaks(bilingual.rows[index] ?? '')}</p>;
  return <WebRichTextViewer value={source} fontSize={13} emptyText={empty} blocksRemoteImages={isForeign} />;
}
