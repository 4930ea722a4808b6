import { Tag, UserRound } from 'lucide-react';
import { IconButton } from '@/design/controls/button';
import { ListRow } from '@/design/screen';
import { getCountryDisplayName } from '../data/countries';
import { normalizeCompanyKeyContactList } from '../data/key-contact';
import { useCompanyDialogs } from '../grouping/CompanyDialogs';
import { CompanyTags } from '../grouping/CompanyTagPill';
import { CountryFlag } from '../profile/CountryFlag';
import { nameOfCompany } from '../rules/company-name';
import { useCustomerContext } from '../store/store';
import { useIsSelected } from '../store/use-company';
import type { CompanyBasicCardProps } from './props';

/** One company of a list: a plain row that opens the profile, or is ticked where companies are chosen. */
export function CompanyBasicCard(props: CompanyBasicCardProps) {
  const { company, selectionMode, selectionBlockReason, readOnly, presentAsDeleted, onOpenDetail } = props;
  const toggle = useCustomerContext((state) => state.toggleCompanySelected);
  const markAsRead = useCustomerContext((state) => state.markCompanyAsRead);
  const isSelected = useIsSelected(company.id);
  const { openTags } = useCompanyDialogs();
  const name = nameOfCompany(company);
  const people = normalizeCompanyKeyContactList(company.key_contact).length;

  const press = () => {
    if (selectionMode) {
      if (!selectionBlockReason) toggle(company.id);
      return;
    }
    if (presentAsDeleted) return;
    if (!company.is_read && !readOnly) void markAsRead(company.id);
    onOpenDetail?.(company);
  };
  return (
    <ListRow
      name={name}
      second={
        <>
          <CountryFlag code={company.country_code} />{' '}
          {[getCountryDisplayName(company.country_code), company.industry].filter(Boolean).join(' · ')}
        </>
      }
      facts={[{ Icon: UserRound, text: people ? `${people} 位联系人` : '暂无联系人' }]}
      leading={
        selectionMode ? (
          <input
            type="checkbox"
            aria-label={`选择 ${name}`}
            title={selectionBlockReason}
            checked={isSelected}
            disabled={!!selectionBlockReason}
            onChange={press}
          />
        ) : null
      }
      end={<CompanyTags tags={company.tags} />}
      tools={
        readOnly || selectionMode || presentAsDeleted ? null : (
          <IconButton Icon={Tag} label={`为 ${name} 添加标签`} onClick={() => openTags(company)} />
        )
      }
      isSelected={selectionMode === true && isSelected}
      onOpen={press}
    />
  );
}
