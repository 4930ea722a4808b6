import { ChevronRight, MailCheck } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { PointsCoin } from '@/design/icons-product';
import { Section } from '@/design/screen';
import type { ProspectCompany } from '../data/company';
import { keyOfContact, normalizeCompanyKeyContactList } from '../data/key-contact';
import { getContactMiningStatus } from '../rules/contact-mining';
import { KeyContactCard } from '../shared-parts';
import { ContactsPricingHint } from './ContactsPricingHint';
import styles from './profile.module.css';
import type { CompanyRequests } from './use-company-requests';

const USUAL_PRICE = 50;

interface ContactsProps {
  company: ProspectCompany;
  /** Whether it is known if the company has contacts. */
  detailsState: 'loaded' | 'loading' | 'failed';
  refresh: () => Promise<void>;
  hasOwnerActions: boolean;
  embedded: boolean;
  requests: CompanyRequests;
  onOpenGuide: () => void;
}

/** The contacts of a company, or the offer to search for some. */
export function Contacts(props: ContactsProps) {
  const { company, hasOwnerActions, refresh, onOpenGuide } = props;
  const contacts = normalizeCompanyKeyContactList(company.key_contact);
  if (!contacts.length)
    return (
      <Section title="联系人">
        <NoContacts {...props} />
      </Section>
    );
  // Contacts can have the same key; React needs unique ones.
  const keyCounts = new Map<string, number>();
  const contactsWithKeys = contacts.map((contact) => {
    const key = keyOfContact(contact);
    const count = keyCounts.get(key) ?? 0;
    keyCounts.set(key, count + 1);
    return { contact, key: count ? `${key} ${count}` : key };
  });
  return (
    <Section title="联系人" count={contacts.length}>
      <button type="button" className={styles.banner} onClick={onOpenGuide}>
        <MailCheck size={20} aria-hidden />
        <span>
          <strong>邮箱验证说明</strong>
          已验证的邮箱可提高联系成功率和回复率。
        </span>
        <span className={styles.more}>
          了解更多
          <ChevronRight size={14} aria-hidden />
        </span>
      </button>
      <div className={styles.contacts}>
        {contactsWithKeys.map(({ contact, key }) => (
          <KeyContactCard
            key={key}
            contact={contact}
            surfaceBackground={props.embedded ? 'var(--c-bg-1)' : 'var(--c-bg-2)'}
            companyBasicId={company.id}
            canUnlock={hasOwnerActions}
            onUnlocked={() => void refresh()}
            onOpenEmailVerificationGuide={onOpenGuide}
          />
        ))}
      </div>
    </Section>
  );
}

function NoContacts({ company, detailsState, refresh, hasOwnerActions, requests }: ContactsProps) {
  if (detailsState === 'loading') return <LoadingComponent isModal={false} displayText="公司资料加载中..." />;
  if (detailsState === 'failed') return <LoadFailure text="公司资料加载失败" onRetry={refresh} />;
  if (getContactMiningStatus(company) === 'no_contacts')
    return (
      <div className={styles.empty}>
        <strong>联系人已挖掘</strong>
        <p>已对该公司进行全网联系人挖掘，暂未发现可用的关键联系人。</p>
      </div>
    );
  const price = company.unlock_contacts_unit_points ?? USUAL_PRICE;
  return (
    <div className={styles.empty}>
      <strong>联系人待挖掘</strong>
      {hasOwnerActions ? (
        <>
          <p>挖掘该公司的关键联系人将会产生小鱼干消耗，如果没有找到将不消耗小鱼干。</p>
          <div className={styles.unlockOffer}>
            <Button
              size="small"
              className={styles.paidAction}
              disabled={requests.isAnswering}
              title={requests.isAnswering ? '当前对话正在回答，稍后再试' : undefined}
              onClick={requests.findContacts}
            >
              挖掘联系人
              <PointsCoin size={16} />
              {price}
            </Button>
            <ContactsPricingHint unlockPoints={price} isAgentAcquired={company.is_agent_acquired === true} />
          </div>
        </>
      ) : null}
    </div>
  );
}
