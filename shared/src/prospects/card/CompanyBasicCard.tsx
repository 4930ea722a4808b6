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

/**
 * One company of a list. It draws what it is handed and is drawn again only when one of its inputs is another one: hand
 * over the same functions each time. A tick redraws its own row alone.
 */
export const CompanyBasicCard = memo(function CompanyBasicCard(props: CompanyBasicCardProps) {
  return (
    <ContentErrorBoundary text="这家公司的资料无法显示" about={props.company}>
      <Card {...props} />
    </ContentErrorBoundary>
  );
});

/** Buttons in the row have a press of their own. */
const isOnControl = ({ target }: PressEvent) =>
  (target as Element).closest('button, a, input, label') !== null;

function Card(props: CompanyBasicCardProps) {
  const { company, selectionMode = false, selectionBlockReason, dense = false } = props;
  const card = useCardActions(props);
  const isTicked = useIsSelected(company.id) && selectionMode;
  const { needsNarrow, parts } = useRowFit();
  const isDense = dense && !card.isUnfolded;

  // Never withdrawn when the row leaves the page: scrolling would then rearrange the whole list.
  const tellFit = useEffectEvent((id: number, isNeeded: boolean) =>
    props.onNarrowRowFitChange?.(id, isNeeded),
  );
  useEffect(() => {
    if (isDense) tellFit(company.id, false);
    else if (needsNarrow !== null) tellFit(company.id, needsNarrow);
  }, [company.id, needsNarrow, isDense]);

  return (
    <article
      className={styles.card}
      data-selected={isTicked || undefined}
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
