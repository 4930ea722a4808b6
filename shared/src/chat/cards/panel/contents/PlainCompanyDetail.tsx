import { ExternalLink } from 'lucide-react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { Detail, DetailHead, Fact, Facts, Section } from '@/design/screen';
import { filterValidCompanyChatLinks, getCompanyChatLinkId } from '@/prospects/data/chat-links';
import type { CompanyReportFile, ProspectCompany } from '@/prospects/data/company';
import { TendataRecordAction } from '../../customs/TendataRecordAction';
import { useKeptScroll } from '../kept-scroll';
import type { CompanyDetailProps } from '../slots';
import { CompanyActions } from './CompanyActions';
import { CompanyAnalysis, CompanyChats } from './CompanyChats';
import { nameOf, placeOf, tradeInShort } from './company-facts';
import styles from './company.module.css';
import { CompanyPeople } from './CompanyPeople';
import { Copyable } from './Copyable';
import { useAskAbout } from './use-ask-about';
import { useCompany } from './use-company';

/** Who a company is, what the assistant found out about it, whom to talk to there, and what it buys. */
export function PlainCompanyDetail(props: CompanyDetailProps) {
  const { companyId, name, chatId, analysisChatId, shared } = props;
  const { company, hasFailed, retry } = useCompany(companyId, shared);
  const { ask, findPeople } = useAskAbout(company, chatId, props.onOpenComposer);
  const scroller = useKeptScroll();
  if (!company) {
    if (!hasFailed) return <LoadingComponent isModal={false} displayText="公司资料加载中..." />;
    return shared ? (
      <EmptyNotice text="未找到该公司" />
    ) : (
      <LoadFailure fills text={`${name}的资料加载失败`} onRetry={retry} />
    );
  }
  const openReport = (file: CompanyReportFile) => props.onOpenReport(company, file);
  const links = filterValidCompanyChatLinks(company.chats);
  const scope = String(analysisChatId ?? chatId);
  const own = links.find((link) => getCompanyChatLinkId(link) === scope);
  const others = links.filter((link) => link !== own);
  const records = Array.isArray(company.trade_record) ? company.trade_record : [];
  return (
    <Detail ref={scroller}>
      {company.is_deleted ? <p className={styles.deleted}>该潜客已删除，可在回收站中查看</p> : null}
      {hasFailed && !shared ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
      <DetailHead
        name={nameOf(company)}
        second={[placeOf(company), company.industry].filter(Boolean).join(' · ')}
        isCompany
        actions={shared ? null : <CompanyActions onAsk={ask} />}
      />
      {own ? <CompanyAnalysis link={own} onOpenReport={openReport} /> : null}
      {analysisChatId && !own && !hasFailed ? (
        <Section title="AI 分析">
          <p className={styles.none}>未找到与该会话关联的潜客分析记录。</p>
        </Section>
      ) : null}
      <Overview company={company} />
      <CompanyPeople company={company} canAsk={!shared} onFind={findPeople} />
      {others.length ? (
        <Section title={own ? '其他对话的 AI 分析' : 'AI 分析'} count={others.length}>
          <CompanyChats
            links={others}
            onOpenAnalysis={(id) => props.onOpenAnalysis(company, id)}
            onOpenReport={openReport}
          />
        </Section>
      ) : null}
      {records.length ? (
        <Section title="海关贸易记录" count={records.length}>
          <TendataRecordAction record={records} />
        </Section>
      ) : null}
    </Detail>
  );
}

function Overview({ company }: { company: ProspectCompany }) {
  const open = useOpenExternalUrl();
  const { website_url, domain, employees, phone, email_addresses, key_words } = company;
  return (
    <Section title="公司概况">
      <Facts>
        <Fact label="官网">
          {website_url || domain ? (
            <button type="button" className={styles.link} onClick={() => open(website_url || domain)}>
              {domain || website_url}
              <ExternalLink size={13} aria-hidden />
            </button>
          ) : null}
        </Fact>
        <Fact label="员工规模">{employees ? `${employees} 人` : null}</Fact>
        <Fact label="公司电话">{phone ? <Copyable text={phone} /> : null}</Fact>
        <Fact label="公司邮箱">
          {email_addresses?.length
            ? email_addresses.map((address) => <Copyable key={address} text={address} />)
            : null}
        </Fact>
        <Fact label="进口记录">{tradeInShort(company)}</Fact>
        <Fact label="公司标签">{key_words?.length ? key_words.join('、') : null}</Fact>
      </Facts>
    </Section>
  );
}
