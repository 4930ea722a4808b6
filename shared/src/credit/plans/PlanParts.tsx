/*
 * Building blocks shared by the wide cards and the compact view: the card frame, the feature list,
 * the line about included features and the footer with its button. They keep no state of their
 * own. `PlanDescription` turns the raw package text into a list through the parsers in
 * `description.ts`, and `PlanFooter` turns the offer made by `offerOf` into a text, a button or
 * nothing.
 */
import { Check } from 'lucide-react';
import { useMemo, type CSSProperties, type ReactNode } from 'react';
import { formatPrice } from '../prices';
import { parseDescriptionLines, parseDescriptionSections, parseSectionTitleTag } from './description';
import styles from './plans.module.css';
import type { Plan } from './use-plans';

export const PlanBadge = ({ title }: { title: string }) => <h3 className={styles.badge}>{title}</h3>;

/** The frame of a plan. `data-tier` sets the colour of its content. */
export const PlanCardShell = ({
  tier,
  title,
  cornerTag,
  footer,
  children,
}: {
  /**
   * A plain string and not `PaidTier`, because the trial card passes "free".
   */
  tier: string;
  title: string;
  cornerTag?: string | undefined;
  footer: ReactNode;
  children: ReactNode;
}) => (
  <section className={styles.card} data-tier={tier} aria-label={title}>
    {cornerTag ? <span className={styles.corner}>{cornerTag}</span> : null}
    <div className={styles.body}>{children}</div>
    {footer}
  </section>
);

/** The features from the description of a package. */
export function PlanDescription({ text }: { text: string | null | undefined }) {
  // Parsing is repeated only when the text changes, not when a parent renders again.
  const sections = useMemo(() => parseDescriptionSections(parseDescriptionLines(text)), [text]);
  // Empty for a missing or blank text, and also if the text has nothing but ">" lines, since
  // details without a feature before them are dropped.
  if (!sections.length) return null;
  return (
    <ul className={styles.features}>
      {sections.map(({ title, lines }) => {
        // The title is split here for display, while the key keeps it whole, so features that
        // differ only in their label stay distinct.
        const { displayTitle, label } = parseSectionTitleTag(title);
        return (
          <li key={title}>
            <Check size={12} strokeWidth={3} aria-hidden />
            {displayTitle}
            {label ? <span className={styles.chip}>{label}</span> : null}
            {lines.map((line) => (
              <p key={line.text} data-type={line.type}>
                {line.type === 'description' ? <Check size={12} aria-hidden /> : null}
                {line.text}
              </p>
            ))}
          </li>
        );
      })}
    </ul>
  );
}

interface SubscribeButtonProps {
  label: string;
  priceLabel: string;
  disabled?: boolean;
  /**
   * In pixels, the unit React adds to a plain number here.
   */
  borderRadius?: number;
  onPress: () => void;
}
const SubscribeButton = ({
  label,
  priceLabel,
  disabled,
  borderRadius = 16,
  onPress,
}: SubscribeButtonProps) => (
  <button
    type="button"
    className={styles.subscribe}
    style={{ borderRadius } satisfies CSSProperties}
    disabled={disabled}
    onClick={onPress}
  >
    <span>{label}</span>
    <span>{priceLabel}</span>
  </button>
);

/** The action for a plan; nothing if there is none. */
export function PlanFooter({ plan, digits, onPress }: { plan: Plan; digits?: number; onPress: () => void }) {
  const { offer, toPay, info } = plan;
  if (!offer) return null;
  // Past this line the offer is a renewal or a purchase. Only a purchase has `isBlocked`, hence
  // the checks of `kind` below; a blocked one stays visible with its reason as the label, and the
  // disabled button does not fire `onPress`.
  if (offer.kind === 'state') return <p className={styles.state}>{offer.text}</p>;
  return (
    <SubscribeButton
      label={offer.kind === 'renew' ? '立即续费' : offer.label}
      priceLabel={`¥ ${formatPrice(toPay, digits)}`}
      disabled={offer.kind === 'buy' && offer.isBlocked}
      borderRadius={info.tier === 'premium' && offer.kind === 'buy' ? 12 : 16}
      onPress={onPress}
    />
  );
}

/** "Includes all features of the smaller plan." */
export const Included = ({ name }: { name: string | null }) =>
  name ? (
    <p className={styles.included}>
      含 <span className={styles.chip}>{name}</span> 所有功能
    </p>
  ) : null;
