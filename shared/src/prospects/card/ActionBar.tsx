import { use, type Ref } from 'react';
import { buildCompanyBasicQuote } from '@/conversation/company-quote';
import { TourContext } from '@/conversation/tour';
import { Button } from '@/design/controls/button';
import styles from './card.module.css';
import { CompanyCardMenu } from './CompanyCardMenu';
import { WalkitQuoteStep } from './slots';
import { OutreachButton } from './RowParts';
import type { CardActions } from './use-card-actions';

export const RestoreButton = ({ card: { lifecycle } }: { card: CardActions }) =>
  lifecycle?.kind === 'restore' ? (
    <Button size="small" onClick={lifecycle.onPress}>
      恢复
    </Button>
  ) : null;

export const RowMenu = ({ card }: { card: CardActions }) => (
  <CompanyCardMenu
    open={card.isMenuOpen}
    onOpenChange={card.setIsMenuOpen}
    showOwnerActions={card.hasOwnerActions}
    inSeaGroup={card.isInSeaGroup}
    inOutreachPool={card.isInPool}
    outreachBlockReason={card.values.poolBlockReason}
    lifecycleAction={card.lifecycle}
    primaryAction={card.primary}
    onPressQuote={card.followUp}
    onPressExport={card.exportCompany}
    onPressTag={card.openTags}
    onPressAddToSea={() => card.openGroup('sea')}
    onPressExitSea={card.leaveSeaGroup}
    onPressAddToOutreach={card.joinPool}
  />
);

interface QuoteButtonProps {
  card: CardActions;
  /** "追问" is a step of the first-use tour. */
  isTourStep: boolean;
}
const quoteButton = (press: () => void) => (
  <Button size="small" onClick={press}>
    追问
  </Button>
);
export function QuoteButton({ card: { company, followUp }, isTourStep }: QuoteButtonProps) {
  const { isExplainingAnswer } = use(TourContext);
  if (!followUp) return null;
  return isTourStep && isExplainingAnswer ? (
    <WalkitQuoteStep quotes={[buildCompanyBasicQuote(company)]} onPress={followUp}>
      {quoteButton}
    </WalkitQuoteStep>
  ) : (
    quoteButton(followUp)
  );
}

interface ActionBarProps extends QuoteButtonProps {
  ref: Ref<HTMLDivElement>;
}

/** The main actions of a company. The menu repeats them and has the others. */
export const ActionBar = ({ card, isTourStep, ref }: ActionBarProps) => (
  <div ref={ref} className={styles.actions}>
    <RestoreButton card={card} />
    {card.hasOwnerActions ? (
      <>
        <QuoteButton card={card} isTourStep={isTourStep} />
        {card.isInSeaGroup ? (
          <Button size="small" onClick={() => void card.leaveSeaGroup()}>
            退出公海
          </Button>
        ) : (
          <Button size="small" onClick={() => card.openGroup('sea')}>
            加入公海
          </Button>
        )}
        <OutreachButton card={card} hasTip />
      </>
    ) : null}
    <RowMenu card={card} />
  </div>
);
