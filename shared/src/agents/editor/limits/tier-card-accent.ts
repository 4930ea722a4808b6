import { getCurrentTierLabel, type TierLimitModalContent } from '../../model/tier-limits';

type Card = (TierLimitModalContent & { variant: 'upgrade' })['leftCard'];

const BLUE = 'var(--c-basic-blue)';
const PINK = '#FC83BC';
export const isStandardTier = (label: string): boolean => label === getCurrentTierLabel('standard');

/** The colours of a tier's card; the offered tier has stronger ones. */
export function getTierCardAccent({ label, variant }: Card): { badge: string; text: string; limit: string } {
  if (label === getCurrentTierLabel('premium')) return { badge: PINK, text: '#fff', limit: PINK };
  if (!isStandardTier(label))
    return { badge: 'var(--c-brand-10)', text: 'var(--c-brand-text)', limit: 'var(--c-brand-text)' };
  return variant === 'target'
    ? { badge: BLUE, text: '#fff', limit: BLUE }
    : { badge: 'rgb(117 144 253 / 20%)', text: BLUE, limit: BLUE };
}
