import { Building2, X } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import type { ComposerQuote } from '@/conversation/types';
import { isCompanyBasic } from '@/conversation/company-quote';
import styles from './quotes.module.css';

interface Props {
  quotes: readonly ComposerQuote[];
  /** In the user's bubble the chips are white. */
  variant: 'composer' | 'userBubble';
  onRemove?: (index: number) => void;
  onQuotePress?: ((quote: ComposerQuote) => void) | undefined;
}

/** Chips of the companies that a message refers to; a "quote" is such a reference, not a price quotation. */
export function CompanyBasicQuoteChips({ quotes, variant, onRemove, onQuotePress }: Props) {
  if (!quotes.length) return null;
  return (
    <ul className={styles.quotes} data-variant={variant} aria-label="引用的公司">
      {quotes.map((quote, index) =>
        isCompanyBasic(quote) ? (
          <CompanyBasicQuoteChipItem
            key={`${quote.type}-${quote.id}`}
            quote={quote}
            onPress={onQuotePress && (() => onQuotePress(quote))}
            onRemove={onRemove && (() => onRemove(index))}
          />
        ) : null,
      )}
    </ul>
  );
}

interface ItemProps {
  quote: ComposerQuote;
  onPress: (() => void) | undefined;
  onRemove: (() => void) | undefined;
}

const CompanyBasicQuoteChipItem = ({ quote, onPress, onRemove }: ItemProps) => (
  <li>
    <GeneralPressable className={styles.company} hoverType="opacity" onPress={onPress}>
      <i aria-hidden />
      <Building2 size={14} strokeWidth={1.8} aria-hidden />
      <span>{quote.display_name}</span>
    </GeneralPressable>
    {onRemove ? (
      <GeneralPressable
        className={styles.remove}
        accessibilityLabel={`移除引用 ${quote.display_name}`}
        onPress={() => onRemove()}
      >
        <X size={12} aria-hidden />
      </GeneralPressable>
    ) : null}
  </li>
);
