import { memo, useEffect, useEffectEvent } from 'react';
import { ContentErrorBoundary } from '@/design/controls/loading';
import { GeneralPressable, type PressEvent } from '@/design/controls/pressable';
import { TipArea } from '@/design/controls/tooltip';
import { endsTextSelection, openContextMenu } from '@/design/screen/row-press';
import { useIsSelected } from '../store/use-company';
import styles from './card.module.css';
import { DenseRow } from './DenseRow';
import { FullRow } from './FullRow';
import type { CompanyBasicCardProps } from './props';
import { useRowFit } from './row-fit';
import { UnfoldedProfile } from './UnfoldedProfile';
import { useCardActions } from './use-card-actions';

/** A company in a list. Memoized: pass stable callbacks. Selecting it renders only its own row. */
export const CompanyBasicCard = memo(function CompanyBasicCard(props: CompanyBasicCardProps) {
  return (
    <ContentErrorBoundary text="这家公司的资料无法显示" resetKey={props.company}>
      <Card {...props} />
    </ContentErrorBoundary>
  );
});

/** Controls in the row handle their own presses. */
const isOnControl = ({ target }: PressEvent) =>
  (target as Element).closest('button, a, input, label') !== null;

function Card(props: CompanyBasicCardProps) {
  const { company, selectionMode = false, selectionBlockReason, dense = false } = props;
  const card = useCardActions(props);
  const isSelected = useIsSelected(company.id) && selectionMode;
  const { needsNarrow, parts } = useRowFit();
  const isDense = dense && !card.isUnfolded;

  // Not reset when the row is unmounted: scrolling would change the layout of the whole list.
  const reportFit = useEffectEvent((id: number, isNeeded: boolean) =>
    props.onNarrowRowFitChange?.(id, isNeeded),
  );
  useEffect(() => {
    if (isDense) reportFit(company.id, false);
    else if (needsNarrow !== null) reportFit(company.id, needsNarrow);
  }, [company.id, needsNarrow, isDense]);

  return (
    <article
      className={styles.card}
      data-selected={isSelected || undefined}
      data-deleted={card.isDeleted || undefined}
      data-blocked={(selectionMode && !!selectionBlockReason) || undefined}
    >
      <TipArea>
        <GeneralPressable
          className={styles.row}
          hoverEnabled={false}
          focusRing="inset"
          accessibilityLabel={card.values.name}
          webDomProps={{
            'aria-expanded': card.isUnfolded || undefined,
            'aria-description': selectionMode ? selectionBlockReason : undefined,
            'data-dense': isDense || undefined,
            onContextMenu:
              card.hasOwnerActions || card.lifecycle
                ? openContextMenu(() => card.setIsMenuOpen(true))
                : undefined,
          }}
          onPress={(event) => (isOnControl(event) || endsTextSelection(event) ? undefined : card.press())}
        >
          {isDense ? (
            <DenseRow card={card} row={props} />
          ) : (
            <FullRow
              card={card}
              row={props}
              isNarrow={props.forceNarrowRow === true || needsNarrow === true}
              fit={parts}
            />
          )}
        </GeneralPressable>
      </TipArea>
      {card.isUnfolded ? <UnfoldedProfile card={card} row={props} /> : null}
    </article>
  );
}
