import { Bell, ChevronRight } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { GeneralPressable } from '@/design/controls/pressable';
import { GeneralExpandableText } from '@/design/controls/text';
import type { OutreachPlanSection } from '../../model/daily-digest';
import { buildPlanSummarySegments, handoffTitle } from '../model/digest-text';
import styles from './summary.module.css';

interface PlanSectionCardProps {
  section: OutreachPlanSection;
  /** The section about customer replies, which comes first. */
  featured: boolean;
  unread: boolean;
  summaryLines: number;
  /** Shows the section's companies on the board. */
  onOpen: () => void;
}

export function PlanSectionCard(props: PlanSectionCardProps) {
  const { section, featured, unread, summaryLines, onOpen } = props;
  const title = featured ? handoffTitle(section.title) : section.title;
  return (
    <GeneralPressable
      className={styles.section}
      webDomProps={{ 'data-featured': featured || undefined }}
      accessibilityLabel={unread && !featured ? `${title}，未读` : title}
      onPress={onOpen}
    >
      <div className={styles.head}>
        {featured ? <Bell size={16} aria-hidden /> : null}
        {unread && !featured ? <i aria-hidden /> : null}
        <h4 title={title}>{title}</h4>
        <p className={styles.count}>
          {section.count}
          <small>家</small>
        </p>
      </div>
      {section.summary?.trim() ? (
        <GeneralExpandableText lines={summaryLines} expandLabel="展开全文" collapseLabel="收起全文">
          {featured
            ? section.summary.trim()
            : buildPlanSummarySegments(section).map(({ text, isStrong }, index) =>
                // The order never changes.
                isStrong ? <b key={index}>{text}</b> : text,
              )}
        </GeneralExpandableText>
      ) : null}
      {/* The surrounding card handles clicks and keys. */}
      <Button size="small" className={styles.openButton} tabIndex={-1} aria-label={`去看看${title}`}>
        去看看
        <ChevronRight size={14} aria-hidden />
      </Button>
    </GeneralPressable>
  );
}
