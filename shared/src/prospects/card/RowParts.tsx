import { FolderOpen, Mail, MessageCircle, Phone } from 'lucide-react';
import type { ComponentType, Ref } from 'react';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { LinkedInMark } from '../contacts/LinkedInMark';
import type { ProspectKeyContact } from '../data/key-contact';
import { CompanyTagPill } from '../grouping/CompanyTagPill';
import { CountryFlag } from '../profile/CountryFlag';
import { contactChannelBadges, type ContactChannelBadge } from '../rules/contact-badges';
import { useIsSelected } from '../store/use-company';
import styles from './card.module.css';
import type { CompanyBasicCardProps } from './props';
import type { RowValues } from './row-values';
import type { CardActions } from './use-card-actions';

const ICONS: Partial<Record<ContactChannelBadge['kind'], ComponentType<{ size: number }>>> = {
  whatsapp: MessageCircle,
  phone: Phone,
  linkedin: LinkedInMark,
};

/** Badges of a contact's channels, with tooltips. */
export const ChannelBadges = ({ contact }: { contact: ProspectKeyContact }) =>
  contactChannelBadges(contact).map(({ kind, label, tone, tooltip }) => {
    const Icon = ICONS[kind] ?? Mail;
    return (
      <span
        key={kind}
        className={styles.badge}
        data-tone={tone}
        data-tip={tooltip}
        role="img"
        aria-label={tooltip}
      >
        <Icon size={12} />
        {label}
      </span>
    );
  });

export const PriorityMark = ({ priority, ref }: Pick<RowValues, 'priority'> & { ref?: Ref<HTMLElement> }) => (
  <span ref={ref} className={styles.priority} data-tone={priority.tone}>
    {priority.label}
  </span>
);

export function SelectionBox({
  card,
  selectionMode,
  selectionBlockReason,
}: { card: CardActions } & Pick<CompanyBasicCardProps, 'selectionMode' | 'selectionBlockReason'>) {
  const isSelected = useIsSelected(card.company.id);
  if (!selectionMode) return null;
  return (
    <Checkbox
      className={styles.tick}
      label={card.company.display_name ? `选择 ${card.company.display_name}` : '选择公司'}
      hidesLabel
      checked={isSelected}
      disabled={!!selectionBlockReason}
      title={selectionBlockReason}
      onChange={card.toggleSelected}
    />
  );
}

export const Name = ({ card: { company, values, isDeleted } }: { card: CardActions }) => (
  <>
    <CountryFlag code={company.country_code} />
    <strong className={styles.name} title={values.name}>
      {values.name}
    </strong>
    {isDeleted ? <span className={styles.trashBadge}>已在回收站</span> : null}
  </>
);

export const IdentityChips = ({ chips }: Pick<RowValues, 'chips'>) =>
  chips.map((chip, index) => (
    // Texts are not unique.
    <span key={index} className={styles.chip} title={chip}>
      {chip}
    </span>
  ));

export const PoolChip = ({ card: { company } }: { card: CardActions }) =>
  company.outreach_agent?.name ? (
    <span className={styles.pool} title={company.outreach_agent.name}>
      触达 · {company.outreach_agent.name}
    </span>
  ) : null;

/** Tags, pool and group, with buttons to change them. */
export const SideChips = ({ card }: { card: CardActions }) => (
  <>
    {card.company.tags?.map((tag) => (
      <CompanyTagPill key={tag.id} tag={tag} />
    ))}
    <PoolChip card={card} />
    {card.canOrganize ? (
      <>
        <button type="button" className={styles.add} onClick={card.openTags}>
          + 标签
        </button>
        <button type="button" className={styles.add} onClick={() => card.openGroup()}>
          {card.values.group.grouped ? (
            <>
              <FolderOpen size={12} aria-hidden />
              <span>{card.values.group.label}</span>
            </>
          ) : (
            '+ 分组'
          )}
        </button>
      </>
    ) : null}
  </>
);

export const OutreachButton = ({ card, hasTip }: { card: CardActions; hasTip?: boolean }) => (
  <Button
    size="small"
    className={styles.join}
    data-blocked={card.poolBlockReason ? true : undefined}
    data-tip={hasTip ? card.poolBlockReason : undefined}
    aria-label={card.poolBlockReason ? `加入触达（${card.poolBlockReason}）` : '加入触达'}
    onClick={card.joinPool}
  >
    {card.isInPool ? '正在触达' : '加入触达'}
  </Button>
);
