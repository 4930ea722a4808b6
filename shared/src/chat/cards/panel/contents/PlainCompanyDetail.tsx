import { Copy, ExternalLink, Link2, Mail, MessageCircle, Phone, ShieldCheck } from 'lucide-react';
import type { ReactNode } from 'react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import type { KeyContact } from '@/prospects/company';
import { buildCompanyBasicQuote } from '../../../session/references/company-quote';
import { TendataRecordAction } from '../../customs/TendataRecordAction';
import type { CompanyDetailProps } from '../slots';
import { nameOf, placeOf, tradeInShort } from './company-facts';
import styles from './company.module.css';
import { Failed, Nothing, Waiting } from './notices';
import { useCompany } from './use-company';

/** Who a company is, whom to talk to there, and what it buys. */
export function PlainCompanyDetail(props: CompanyDetailProps) {
  const { companyId, name, chatId, shared, onOpenComposer } = props;
  const { company, hasFailed, retry } = useCompany(companyId, shared);
  const open = useOpenExternalUrl();
  if (!company) {
    if (!hasFailed) return <Waiting text="公司资料加载中..." />;
    return shared ? (
      <Nothing text="未找到该公司" />
    ) : (
      <Failed text={`${name}的资料加载失败`} onRetry={retry} />
    );
  }
  const ask = (presetMessage?: string) =>
    onOpenComposer({
      quotes: [buildCompanyBasicQuote(company)],
      targetConversationId: chatId,
      forceNewChat: false,
      ...(presetMessage && { presetMessage }),
    });
  const people = Array.isArray(company.key_contact) ? company.key_contact : [];
  const records = Array.isArray(company.trade_record) ? company.trade_record : [];
  return (
    <article className={styles.page}>
      {company.is_deleted ? <p className={styles.deleted}>该潜客已删除，可在回收站中查看</p> : null}
      {hasFailed && !shared ? <Failed isSmall text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
      <header className={styles.header}>
        <span className={styles.initial} aria-hidden>
          {nameOf(company).charAt(0)}
        </span>
        <div>
          <h2>{nameOf(company)}</h2>
          <p>{[placeOf(company), company.industry].filter(Boolean).join(' · ')}</p>
        </div>
      </header>
      {shared ? null : (
        <div className={styles.actions}>
          <button type="button" onClick={() => ask()}>
            <MessageCircle size={15} aria-hidden />
            引用到对话
          </button>
          <button type="button" onClick={() => ask('请帮我针对这家公司定制开发信')}>
            <Mail size={15} aria-hidden />
            写开发信
          </button>
          <button type="button" onClick={() => ask('对这家公司做背景调查')}>
            <ShieldCheck size={15} aria-hidden />
            背景调查
          </button>
        </div>
      )}
      <Section title="公司概况">
        <dl className={styles.facts}>
          <Fact label="官网">
            {company.website_url || company.domain ? (
              <button
                type="button"
                className={styles.link}
                onClick={() => open(company.website_url || company.domain)}
              >
                {company.domain || company.website_url}
                <ExternalLink size={13} aria-hidden />
              </button>
            ) : null}
          </Fact>
          <Fact label="员工规模">{company.employees ? `${company.employees} 人` : null}</Fact>
          <Fact label="电话">{company.phone ? <Copyable text={company.phone} /> : null}</Fact>
          <Fact label="公司邮箱">
            {company.email_addresses?.length
              ? company.email_addresses.map((address) => <Copyable key={address} text={address} />)
              : null}
          </Fact>
          <Fact label="进口记录">{tradeInShort(company)}</Fact>
          <Fact label="关键词">{company.key_words?.length ? company.key_words.join('、') : null}</Fact>
        </dl>
      </Section>
      <Section title="关键联系人" count={people.length}>
        {people.length ? (
          <ul className={styles.people}>
            {people.map((person, at) => (
              <Person key={person.contact_uid ?? at} person={person} />
            ))}
          </ul>
        ) : (
          <p className={styles.none}>还没有找到这家公司的联系人</p>
        )}
      </Section>
      {records.length ? (
        <Section title="海关数据" count={records.length}>
          <TendataRecordAction record={records} />
        </Section>
      ) : null}
    </article>
  );
}

function Section({ title, count, children }: { title: string; count?: number; children: ReactNode }) {
  return (
    <section className={styles.section}>
      <h3>
        {title}
        {count ? <span>{count}</span> : null}
      </h3>
      {children}
    </section>
  );
}

/** A line of the profile; left out when there is nothing to say. */
function Fact({ label, children }: { label: string; children: ReactNode }) {
  return children ? (
    <div>
      <dt>{label}</dt>
      <dd>{children}</dd>
    </div>
  ) : null;
}

function Copyable({ text }: { text: string }) {
  const toast = useToast();
  const copy = async () => {
    if (await copyTextCrossPlatform(text)) toast.success('已复制');
    else toast.error('复制失败，请手动选择文字复制');
  };
  return (
    <button type="button" className={styles.copyable} title="复制" onClick={() => void copy()}>
      {text}
      <Copy size={12} aria-hidden />
    </button>
  );
}

function Person({ person }: { person: KeyContact }) {
  const open = useOpenExternalUrl();
  const { name, title, email, email_status, email_locked, phone, linkedin } = person;
  return (
    <li>
      <div className={styles.who}>
        <span className={styles.face} aria-hidden>
          {name?.charAt(0) ?? '?'}
        </span>
        <div>
          <strong>{name || '姓名未知'}</strong>
          <p>{title}</p>
        </div>
        {linkedin ? (
          <button
            type="button"
            className={styles.tool}
            aria-label={`${name ?? ''}的职业主页`}
            onClick={() => open(linkedin)}
          >
            <Link2 size={16} aria-hidden />
          </button>
        ) : null}
      </div>
      {email && !email_locked ? (
        <p className={styles.way}>
          <Mail size={13} aria-hidden />
          <Copyable text={email} />
          {email_status === 'valid' ? <span className={styles.valid}>已验证</span> : null}
        </p>
      ) : null}
      {phone ? (
        <p className={styles.way}>
          <Phone size={13} aria-hidden />
          <Copyable text={phone} />
        </p>
      ) : null}
    </li>
  );
}
