import { Maximize2 } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { scrollIntoViewRef } from '@/design/controls/scroll/scroll-to-error';
import { CompanyBasicDetail } from '../shared-parts';
import styles from './unfolded.module.css';
import type { CompanyBasicCardProps } from './props';
import type { CardActions } from './use-card-actions';

/** The profile below its row. It scrolls separately, so that the list keeps its position. */
export function UnfoldedProfile({ card, row }: { card: CardActions; row: CompanyBasicCardProps }) {
  const { company, onOpenDetail } = row;
  return (
    <div ref={scrollIntoViewRef} className={styles.unfolded}>
      {/* First, so that keyboard users need not pass all contacts. */}
      {onOpenDetail ? (
        <Button size="small" Icon={Maximize2} className={styles.openInTab} onClick={card.openProfile}>
          在标签中打开
        </Button>
      ) : null}
      <div className={styles.scroller}>
        <CompanyBasicDetail
          embedded
          company={company}
          readOnly={row.readOnly ?? false}
          onRequestEdit={onOpenDetail && (() => onOpenDetail(company, { edit: true }))}
          followUpLabel={row.followUpLabel}
          selectedChatId={row.selectedChatId}
          onOpenChatComposer={row.onOpenChatComposer}
          onOpenAnalysisTab={row.onOpenAnalysisTab}
          onOpenReportPreviewTab={row.onOpenReportPreviewTab}
          onCustomizeEmail={row.onCustomizeEmail}
        />
      </div>
    </div>
  );
}
